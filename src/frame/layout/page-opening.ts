import { onBeforeUnmount, ref } from 'vue'
import { useRouter } from 'vue-router'

/** Whether the page asked for is still on its way. */
export function usePageOpening() {
  const router = useRouter()
  const opening = ref(false)
  const tell = (value: boolean) => () => void (opening.value = value)
  const ends = [router.beforeEach(tell(true)), router.afterEach(tell(false)), router.onError(tell(false))]
  onBeforeUnmount(() => ends.forEach((end) => end()))
  return opening
}

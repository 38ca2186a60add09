import { onScopeDispose, ref } from 'vue'
import { now } from './dates'

/** Returns the current time of this device, as it is stored. It is updated every minute. */
export function useNow() {
  const time = ref(now())
  const timer = setInterval(() => (time.value = now()), 60_000)
  onScopeDispose(() => clearInterval(timer))
  return time
}

import { onScopeDispose, ref } from 'vue'
import { now } from './dates'

/** The time of this device, as it is stored; it moves on every minute. */
export function useNow() {
  const time = ref(now())
  const timer = setInterval(() => (time.value = now()), 60_000)
  onScopeDispose(() => clearInterval(timer))
  return time
}

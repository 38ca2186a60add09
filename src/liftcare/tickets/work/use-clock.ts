import { onScopeDispose, shallowRef } from 'vue'
import { $tenant } from '@/frame/requests/http'
import { logFailure } from '@/kit/requests/log'
import { serverClock } from './work-list'

/** Returns the date and time of the server, updated every minute while the page is open. */
export function useServerClock() {
  const clock = shallowRef<ReturnType<typeof serverClock>>(null)
  const read = () =>
    $tenant
      .get('get_current_date_time')
      .then(({ data }) => (clock.value = serverClock(String(data.data))))
      .catch((error) => logFailure('Time of the server', error))
  void read()
  const timer = setInterval(read, 60_000)
  onScopeDispose(() => clearInterval(timer))
  return clock
}

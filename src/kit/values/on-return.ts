import { onScopeDispose } from 'vue'

/** For `onReturn`: long lists are reloaded at most once a minute. */
export const ONCE_A_MINUTE = 60_000

/**
 * Calls `run` whenever the page comes back into view, for example to reload what others may have changed.
 * With `pause`, it waits at least that long between two calls, in milliseconds.
 */
export function onReturn(run: () => unknown, pause = 0): void {
  let lastAt = Date.now()
  function look() {
    if (document.visibilityState !== 'visible' || Date.now() - lastAt < pause) return
    lastAt = Date.now()
    run()
  }
  document.addEventListener('visibilitychange', look)
  onScopeDispose(() => document.removeEventListener('visibilitychange', look))
}

import { onScopeDispose } from 'vue'

/** Calls `run` whenever the page comes back into view, for example to reload what others may have changed. */
export function onReturn(run: () => unknown): void {
  const look = () => document.visibilityState === 'visible' && run()
  document.addEventListener('visibilitychange', look)
  onScopeDispose(() => document.removeEventListener('visibilitychange', look))
}

import { onScopeDispose } from 'vue'

/** Does something whenever the page comes back into view, such as reading what others may have changed meanwhile. */
export function onReturn(run: () => unknown): void {
  const look = () => document.visibilityState === 'visible' && run()
  document.addEventListener('visibilitychange', look)
  onScopeDispose(() => document.removeEventListener('visibilitychange', look))
}

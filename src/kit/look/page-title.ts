import { onBeforeUnmount, watchEffect } from 'vue'

/** Names the browser's tab after the page, as long as the page is open. */
export function usePageTitle(title: () => string): void {
  watchEffect(() => (document.title = `${title()} · Mirovane`))
  onBeforeUnmount(() => (document.title = 'Mirovane'))
}

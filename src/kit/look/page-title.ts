import { onBeforeUnmount, watchEffect } from 'vue'

/** The titles of the page and of what is open on top of it, such as a list in a dialog. */
const titles: (() => string)[] = []

function nameTab() {
  const title = titles.at(-1)
  document.title = title ? `${title()} · Mirovane` : 'Mirovane'
}

/** Shows the title in the browser's tab while the page is open. */
export function usePageTitle(title: () => string): void {
  titles.push(title)
  watchEffect(nameTab)
  onBeforeUnmount(() => {
    titles.splice(titles.indexOf(title), 1)
    nameTab()
  })
}

import { nextTick, onBeforeUnmount } from 'vue'
import { useRouter } from 'vue-router'

/**
 * Moves the focus to the heading when a new screen opens, so that keyboard and screen reader users start
 * there. Does nothing if the focus is already in the screen or a dialog. Forms move it to their first field.
 */
export function useHeadingFocus() {
  const end = useRouter().afterEach(async (to, from, failure) => {
    if (failure || to.path === from.path) return
    await nextTick()
    const focused = document.activeElement
    if (focused?.closest('main, .v-dialog')) return
    document.querySelector<HTMLElement>('main h1')?.focus()
  })
  onBeforeUnmount(end)
}

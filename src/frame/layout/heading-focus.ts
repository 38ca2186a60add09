import { nextTick, onBeforeUnmount } from 'vue'
import { useRouter } from 'vue-router'

/**
 * After a change of screen the focus is on its heading, so that the keyboard and screen readers go on from there, unless
 * a field or an open dialog has taken it. Forms move it on to their first field.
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

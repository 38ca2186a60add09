import { nextTick, watch, type Ref } from 'vue'

/** A row that goes while the focus is in it, such as one made inactive, leaves the focus to its list. */
export function useRowFocus(list: Readonly<Ref<HTMLElement | null>>, lines: Readonly<Ref<unknown>>): void {
  watch(lines, async () => {
    const focused = document.activeElement
    if (!list.value?.contains(focused)) return
    await nextTick()
    if (!focused?.isConnected) list.value?.focus()
  })
}

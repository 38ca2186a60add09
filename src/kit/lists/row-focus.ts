import { onBeforeUnmount, watch, type Ref } from 'vue'

/** What gets the focus in place of a row that has gone. */
const heirs = new WeakMap<Element, () => HTMLElement | null>()

function heirOf(gone: Element | null | undefined): HTMLElement | null {
  for (let element = gone; element; element = element.parentElement) {
    const heir = heirs.get(element)
    if (heir) return heir()
  }
  return null
}

/** Moves the focus on when what had it went with its row: to the next row, or to the head of the list. */
export function focusNextRow(gone: Element | null | undefined): void {
  if (!gone || gone.isConnected) return
  const heir = heirOf(gone)
  if (!heir) return
  heir.tabIndex = -1
  heir.focus()
}

/**
 * After an action that takes a row away, its user goes on with the next one. A dialog that is still open then does the
 * same when it closes.
 */
export function useRowFocus(
  { rows, head }: Record<'rows' | 'head', Readonly<Ref<HTMLElement | null>>>,
  lines: Readonly<Ref<unknown>>,
): void {
  let last: Element | null = null

  function remember({ target }: FocusEvent) {
    last = rows.value?.contains(target as Element) ? (target as Element) : null
    const all = [...(rows.value?.children ?? [])]
    const place = all.findIndex((row) => row.contains(last))
    if (!last || place < 0) return
    const heir = () => {
      const left = rows.value?.children ?? []
      return (left[Math.min(place, left.length - 1)] as HTMLElement | undefined) ?? head.value
    }
    heirs.set(all[place]!, heir)
    // A button can go before its row does.
    heirs.set(last, heir)
  }
  const isInDialog = (element: Element) => element.closest('.v-overlay')
  const follow = (event: FocusEvent) => isInDialog(event.target as Element) || remember(event)
  document.addEventListener('focusin', follow)
  onBeforeUnmount(() => document.removeEventListener('focusin', follow))

  watch(
    lines,
    () => {
      const { activeElement } = document
      if (!activeElement || activeElement === document.body) focusNextRow(last)
    },
    { flush: 'post' },
  )
}

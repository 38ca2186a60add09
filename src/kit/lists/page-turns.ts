import { watch, type Ref } from 'vue'
import type { ListedRows } from './listed-rows'

interface Pages {
  list: Readonly<Ref<ListedRows<unknown>>>
  /** The page in view. After a failed request, this is the previous one. */
  page(): number
  lines: Readonly<Ref<unknown>>
  /** Returns what has to be in view: the first row, or the header above it. */
  top(): Element | null | undefined
}

/**
 * Returns a function to call when the user opens another page. Once its rows have been loaded, they are shown
 * from the first one on. Actions and reloads leave the list where it is.
 */
export function usePageTurns({ list, page, lines, top }: Pages) {
  let opened: number | undefined

  watch(
    lines,
    () => {
      if (opened === undefined || list.value.reading || list.value.failed) return
      if (page() === opened) top()?.scrollIntoView({ block: 'nearest' })
      opened = undefined
    },
    { flush: 'post' },
  )

  return (next: number) => void (opened = next === page() ? undefined : next)
}

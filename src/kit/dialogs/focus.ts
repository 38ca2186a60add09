import type { VNode } from 'vue'

/**
 * Puts the focus on a field or a button that has just appeared (`@vue:mounted`). The browser heeds `autofocus` only on
 * a page that has just been loaded, and that of a text field comes late: it took the cursor away from whoever was
 * already typing in the next field.
 */
export function focusMounted({ el }: VNode): void {
  const element = el as HTMLElement
  ;(element.querySelector('input') ?? element).focus()
}

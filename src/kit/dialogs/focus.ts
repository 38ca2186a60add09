import type { VNode } from 'vue'

/**
 * Focuses a field or button that has just appeared (use it for `@vue:mounted`). Browsers apply `autofocus`
 * only when a page loads. Vuetify's text fields apply it late: they took the focus from users who were
 * already typing in the next field.
 */
export function focusMounted({ el }: VNode): void {
  const element = el as HTMLElement
  ;(element.querySelector('input') ?? element).focus()
}

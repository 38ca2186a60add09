import type { VNode } from 'vue'

/**
 * Puts the focus on an element that has just appeared (`@vue:mounted`). The browser heeds `autofocus` only on a page
 * that has just been loaded.
 */
export const focusMounted = ({ el }: VNode) => (el as HTMLElement).focus()

import { shallowRef } from 'vue'

/** Whether the page is being printed. Long tables then draw all their rows, not only those in view. */
export const isPrinting = shallowRef(false)

addEventListener('beforeprint', () => (isPrinting.value = true))
addEventListener('afterprint', () => (isPrinting.value = false))

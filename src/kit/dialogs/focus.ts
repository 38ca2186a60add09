import { nextTick, type VNode } from 'vue'
import { FIELD } from '../forms/first-field'
import { isTouch } from '../look/touch'

/**
 * Focuses a field or button that has just appeared (use it for `@vue:mounted`). Browsers apply `autofocus`
 * only when a page loads. Vuetify's text fields apply it late: they took the focus from users who were
 * already typing in the next field.
 */
export function focusMounted({ el }: VNode): void {
  const element = el as HTMLElement
  ;(element.querySelector('input') ?? element).focus()
}

/**
 * Focuses an element of a dialog if nothing in the dialog has the focus. Another dialog that closed as this one
 * opened may have taken it (use it for `@after-enter`), or a click outside (`@click:outside`).
 */
export async function focusAgain(element: () => HTMLElement | null | undefined): Promise<void> {
  // After this event, Vuetify focuses the dialog as a whole.
  await nextTick()
  if (document.activeElement?.matches('body, .v-overlay__content')) element()?.focus()
}

/** Focuses a field and selects its text, so that the next letter replaces it. */
export function selectText(field: { $el: HTMLElement } | null): void {
  const input = field?.$el.querySelector('input')
  input?.focus()
  input?.select()
}

/**
 * Leads from a message back to the field whose value it refuses, and selects its text (call it before the message
 * closes). Forms mark this field with `data-refused`. On touch screens, people correct the text instead.
 */
export async function enterRefused(): Promise<void> {
  const field = document.querySelector('[data-refused]')?.querySelector<HTMLInputElement>(FIELD)
  if (!field || isTouch()) return
  // Waits until the dialog has returned the focus to where it was before.
  await new Promise(requestAnimationFrame)
  field.focus()
  field.select()
}

/** Selects the focused field if it shows one of these texts, which the form has just filled in. */
export async function selectFilled(texts: readonly unknown[]): Promise<void> {
  await nextTick()
  const field = document.activeElement
  if (field instanceof HTMLInputElement && field.value && texts.includes(field.value)) field.select()
}

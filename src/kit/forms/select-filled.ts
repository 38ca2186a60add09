import { nextTick } from 'vue'

/** Selects the focused field if it shows one of these texts, which the form has just filled in. */
export async function selectFilled(texts: readonly unknown[]): Promise<void> {
  await nextTick()
  const field = document.activeElement
  if (field instanceof HTMLInputElement && field.value && texts.includes(field.value)) field.select()
}

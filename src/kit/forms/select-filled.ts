import { nextTick } from 'vue'

/** Selects the text of the focused field if it is one that the form has just filled in, so typing replaces it. */
export async function selectFilled(texts: readonly unknown[]): Promise<void> {
  await nextTick()
  const field = document.activeElement
  if (field instanceof HTMLInputElement && field.value && texts.includes(field.value)) field.select()
}

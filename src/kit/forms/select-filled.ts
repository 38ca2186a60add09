import { nextTick } from 'vue'

/** Selects one of these texts if a form has just filled it into the focused field, so that typing replaces it. */
export async function selectFilled(texts: readonly unknown[]): Promise<void> {
  await nextTick()
  const field = document.activeElement
  if (field instanceof HTMLInputElement && field.value && texts.includes(field.value)) field.select()
}

/**
 * Keeps browsers from suggesting what was typed into a field before: their list would cover the client's own.
 * They remember texts by the name of the field or, without one, by its id, which other pages use as well. So a
 * field gets a new name whenever it receives the focus. If the focus stays there after saving, the word "field" helps:
 * Chromium remembers nothing for names that consist of it and a number.
 */
export function preventSuggestions() {
  document.addEventListener('focusin', ({ target }) => {
    const field = target as Element
    if (field.matches('input[autocomplete="none"]')) field.setAttribute('name', `field${Date.now()}`)
  })
}

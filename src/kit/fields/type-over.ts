/**
 * Selects the text of a pick list on focus, so that typing replaces the chosen name instead of adding to it.
 */
export const typeOverChosen = () =>
  document.addEventListener('focusin', ({ target }) => {
    if (!(target instanceof HTMLInputElement) || !target.closest('.v-autocomplete--single')) return
    // Waits until the click that brought the focus has placed the cursor.
    requestAnimationFrame(() => target.select())
  })

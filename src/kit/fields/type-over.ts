/** Typing in a pick list looks for another record: it replaces the name of the chosen one instead of adding to it. */
export const typeOverChosen = () =>
  document.addEventListener('focusin', ({ target }) => {
    if (!(target instanceof HTMLInputElement) || !target.closest('.v-autocomplete--single')) return
    // The click that brought the focus still has to place the cursor.
    requestAnimationFrame(() => target.select())
  })

/** Validation rule for a field that holds an email address or nothing. */
export const emailRule = (text: string | null) =>
  /^([^\s@]+@[^\s@]+)?$/.test((text ?? '').trim()) || 'Enter an email address'

/** Returns an email address or a phone number without stray spaces, and any other text as it is. */
function plainContact({ type, inputMode, value }: HTMLInputElement) {
  if (type === 'tel' || inputMode === 'tel')
    return /^\s*\+?[\d\s]+$/.test(value) ? value.replace(/\s/g, '') : value
  return type === 'text' && /^\s*[^\s@]+@[^\s@]+\s*$/.test(value) ? value.trim() : value
}

/** Removes stray spaces from an email address or a phone number before its form checks or saves it. */
export const trimContacts = () =>
  document.addEventListener('change', ({ target }) => {
    if (!(target instanceof HTMLInputElement)) return
    const text = plainContact(target)
    if (text === target.value) return
    target.value = text
    target.dispatchEvent(new Event('input', { bubbles: true }))
  })

/** Validation rule for a field that holds an email address or nothing. */
export const emailRule = (text: string | null) =>
  /^([^\s@]+@[^\s@]+)?$/.test((text ?? '').trim()) || 'Enter an email address'

/** Returns a typed email address or phone number as it is stored; undefined for other texts. */
function plainContact({ type, inputMode, value }: HTMLInputElement) {
  if (type === 'tel' || inputMode === 'tel')
    return /^\s*\+?[\d\s]+$/.test(value) ? value.replace(/\s/g, '') : undefined
  return type === 'text' && /^\s*[^\s@]+@[^\s@]+\s*$/.test(value) ? value.trim() : undefined
}

/** Removes stray spaces from an email address or a phone number before its form checks or saves it. */
export const trimContacts = () =>
  document.addEventListener('change', ({ target }) => {
    if (!(target instanceof HTMLInputElement)) return
    const text = plainContact(target) ?? target.value
    if (text === target.value) return
    target.value = text
    target.dispatchEvent(new Event('input', { bubbles: true }))
  })

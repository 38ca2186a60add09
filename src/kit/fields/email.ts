/** Validation rule for a field that holds an email address or nothing. */
export const emailRule = (text: string | null) =>
  /^([^\s@]+@[^\s@]+)?$/.test((text ?? '').trim()) || 'Enter an email address'

/** An address as mail programs copy it: "Ravi Menon <ravi@plant.co>", "mailto:ravi@plant.co", "ravi@plant.co,". */
const COPIED_ADDRESS =
  /^(?:[^<>]*<)?(?:[^@<>]*:)?\s*["'\p{Ps}\p{Pi}]*([^\s@<>:]+@[^\s@<>]*[^\s@<>\p{P}])[\s\p{P}>]*$/u

/** Returns only the email address or the phone number, and any other text as it is. */
function plainContact({ type, inputMode, value }: HTMLInputElement) {
  if (type === 'tel' || inputMode === 'tel')
    return /^\s*\+?[\d\s]+$/.test(value) ? value.replace(/\s/g, '') : value
  if (type === 'email') return COPIED_ADDRESS.exec(value)?.[1] ?? value
  return type === 'text' && /^\s*[^\s@]+@[^\s@]+\s*$/.test(value) ? value.trim() : value
}

/** Cleans email addresses and phone numbers before their form checks or saves them. */
export const trimContacts = () =>
  document.addEventListener('change', ({ target }) => {
    if (!(target instanceof HTMLInputElement)) return
    const text = plainContact(target)
    if (text === target.value) return
    target.value = text
    target.dispatchEvent(new Event('input', { bubbles: true }))
  })

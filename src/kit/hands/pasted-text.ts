/** Soft hyphens, zero-width spaces, direction marks etc. Indian languages and emojis need U+200C and U+200D. */
const INVISIBLE = /[\u00AD\u200B\u200E\u200F\u202A-\u202E\u2060-\u2069\uFEFF]/g

/** Removes invisible characters from pasted text, and replaces non-breaking spaces with ordinary ones. */
export const plainText = (text: string) => text.replace(INVISIBLE, '').replaceAll('\u00A0', ' ')

const isPassword = ({ type, autocomplete }: HTMLInputElement) =>
  type === 'password' || autocomplete.endsWith('password')

/** Fits text into a field with a maximum length. It loses its inner spaces if it would otherwise be cut off. */
function fitted(text: string, { value, selectionStart, selectionEnd, maxLength }: HTMLInputElement) {
  if (maxLength < 0) return text
  const trimmed = text.trim()
  const kept = value.length - ((selectionEnd ?? value.length) - (selectionStart ?? 0))
  return kept + trimmed.length > maxLength ? trimmed.replace(/\s/g, '') : trimmed
}

/** Cleans text that is pasted into a single-line field, except for passwords. */
export const cleanPastedText = () =>
  document.addEventListener('paste', (event) => {
    const { target, clipboardData, defaultPrevented } = event
    if (defaultPrevented || !(target instanceof HTMLInputElement) || isPassword(target)) return
    const text = clipboardData?.getData('text/plain') ?? ''
    const clean = fitted(plainText(text), target)
    if (clean === text) return
    event.preventDefault()
    // Unlike a new value, this can be undone.
    document.execCommand('insertText', false, clean)
  })

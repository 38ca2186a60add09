/**
 * Trims text that is pasted into a field with a maximum length. With a leading space, the last character might no
 * longer fit.
 */
export const trimPastedText = () =>
  document.addEventListener('paste', (event) => {
    const { target, clipboardData, defaultPrevented } = event
    if (defaultPrevented || !(target instanceof HTMLInputElement) || target.maxLength < 0) return
    const text = clipboardData?.getData('text/plain') ?? ''
    if (text === text.trim()) return
    event.preventDefault()
    // Unlike a new value, this can be undone.
    document.execCommand('insertText', false, text.trim())
  })

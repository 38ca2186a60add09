/** Validation rule for a field that holds an email address or nothing. */
export const emailRule = (text: string | null) =>
  /^([^\s@]+@[^\s@]+)?$/.test((text ?? '').trim()) || 'Enter an email address'

/** Removes the spaces around a pasted email address before its form checks or saves it. */
export const trimEmails = () =>
  document.addEventListener('change', ({ target }) => {
    if (!(target instanceof HTMLInputElement) || target.type !== 'text') return
    const text = target.value.trim()
    if (text === target.value || !/^[^\s@]+@[^\s@]+$/.test(text)) return
    target.value = text
    target.dispatchEvent(new Event('input', { bubbles: true }))
  })

/** Validation rule for a field that holds an email address or nothing. */
export const emailRule = (text: string | null) =>
  /^([^\s@]+@[^\s@]+)?$/.test((text ?? '').trim()) || 'Enter an email address'

/** Rule of a field that holds an e-mail address or nothing. */
export const emailRule = (text: string | null) =>
  /^([^\s@]+@[^\s@]+)?$/.test((text ?? '').trim()) || 'Enter an email address'

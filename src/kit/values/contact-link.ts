const PHONE = /^\+?[\d\s().-]{6,20}$/
const EMAIL = /^[^\s@,;]+@[^\s@,;]+$/

/**
 * Returns the address that calls a phone number or writes to an email address, or undefined for other text.
 * Several numbers in one field stay text.
 */
export function contactLink(kind: 'phone' | 'email', text: string): string | undefined {
  const written = text.trim()
  if (kind === 'email') return EMAIL.test(written) ? `mailto:${written}` : undefined
  const digits = written.replace(/\D/g, '')
  if (!PHONE.test(written) || digits.length > 15) return undefined
  return `tel:${written.startsWith('+') ? '+' : ''}${digits}`
}

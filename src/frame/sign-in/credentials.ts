import { required } from '@/kit/fields/required'
/** The part before the "@": words with single dots between them, or any text in double quotes. */
const LOCAL_PART = /^(?:[^\s<>()[\]\\.,;:@"]+(?:\.[^\s<>()[\]\\.,;:@"]+)*|".+")$/
const IP_ADDRESS = /^\[\d{1,3}\.\d{1,3}\.\d{1,3}\.\d{1,3}\]$/
const DOMAIN = /^(?:[a-z\d-]+\.)+[a-z]{2,}$/i

export function isEmail(text: string): boolean {
  const at = text.lastIndexOf('@')
  if (at < 0) return false
  const domain = text.slice(at + 1)
  return LOCAL_PART.test(text.slice(0, at)) && (IP_ADDRESS.test(domain) || DOMAIN.test(domain))
}

export const emailRules = [
  required('E-mail is required'),
  (text: string) => isEmail(text.trim()) || 'E-mail must be valid',
]

/** Whether users have to type the tenant's prefix. In the phone app, the address does not contain it. */
export const isPrefixTyped = (host: string) => host === '' || host === 'localhost'

/** Returns the tenant's prefix, which is the first part of the host name. */
export const prefixOfHost = (host: string) => host.split('.')[0] ?? ''

import { required } from '@/kit/fields/required'
/** One or more runs of characters between single dots, or any text in double quotes. */
const LOCAL_PART = /^(?:[^\s<>()[\]\\.,;:@"]+(?:\.[^\s<>()[\]\\.,;:@"]+)*|".+")$/
const IP_ADDRESS = /^\[\d{1,3}\.\d{1,3}\.\d{1,3}\.\d{1,3}\]$/
const DOMAIN = /^(?:[a-z\d-]+\.)+[a-z]{2,3}$/i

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

/** Inside the phone app the client is served from the device itself, and nobody but the user knows the tenant. */
export const isPrefixTyped = (host: string) => host === '' || host === 'localhost'

/** The tenant's prefix is the first label of the host that serves the client. */
export const prefixOfHost = (host: string) => host.split('.')[0] ?? ''

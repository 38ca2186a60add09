/*
 * Provides the rules for the shape of an email, and a server check for whether it is in use, which
 * edits the form itself and returns only a message.
 */
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { required } from '@/kit/fields/required'
import { rowsOrNone } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { isUserEmail } from './user-email'

export const emailRules = [
  required('E-mail is required'),
  (email: string) => isUserEmail(email) || 'E-mail must be valid',
]

/** Changes the email of a form to lower case. If it is already in use, clears it and returns a message. */
export async function clearTakenEmail(form: { email: string }): Promise<string> {
  const email = form.email.trim().toLowerCase()
  form.email = email
  if (!email) return ''
  const entity_id = session.text('ENTITY_ID')
  try {
    const found = await Promise.all([
      rowsOrNone($tenant.get(path`validate_mail_user/${email}/${entity_id}`)),
      rowsOrNone($tenant.get(path`validate_mail/${email}`, { params: { entity_id } })),
    ])
    // The form may have received another email during the requests, and this answer would not
    // apply to that one.
    if (form.email !== email || found.flat().length === 0) return ''
    form.email = ''
    return `${email} is already in use. Enter another email address.`
  } catch (error) {
    logFailure('E-mail check', error)
    // A failed check counts as no finding, so the form keeps its email.
    return ''
  }
}

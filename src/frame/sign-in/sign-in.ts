import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { pageClient } from '../requests/http'
import { OWNER_DOMAIN, session } from '../session/session'
import {
  ownerEntries,
  tenantEntries,
  type OwnerRightsAnswer,
  type SignInAnswer,
  type TenantRightsAnswer,
} from './session-entries'

/** Returns a client for the API of the sign-in page, even if a different page asks for the password. */
const client = () => pageClient('/login')

async function requestSession(email: string, password: string, prefix: string): Promise<SignInAnswer> {
  const body = { email: email.trim(), password: password.trim(), prefix: `cmp_${prefix}` }
  // Leaves out the token of the session, which may have expired.
  const options = { headers: { Authorization: false }, savesNothing: true }
  const { data } = await client().post('api/sessions/login', body, options)
  return data
}

/** Signs the user in and fills the session. Only "signed-in" leaves a session that can be used. */
export async function signIn(
  email: string,
  password: string,
  prefix: string,
): Promise<'signed-in' | 'refused' | 'deactivated' | 'no-answer' | 'no-rights'> {
  let answer: SignInAnswer
  try {
    answer = await requestSession(email, password, prefix)
  } catch (error) {
    logFailure('Sign-in', error)
    return 'no-answer'
  }

  session.store({ resultat: CLIENT_VERSION })
  if (answer.result !== 'success') return 'refused'

  // Other windows must not take the new token for that of the previous user.
  session.remove('USER_ID', 'USER_EMAIL')
  // The request for the rights needs the token, so save it first.
  session.store({ TOKEN: answer.token })
  try {
    const entries = await (prefix === OWNER_DOMAIN ? readOwner(answer) : readTenantUser(answer, prefix))
    if (entries) {
      // Another tab may have chosen an entity for someone else in the meantime.
      session.remove('ENTITY_ID', 'entity_name')
      session.store(entries)
      return 'signed-in'
    }
  } catch (error) {
    logFailure('Rights of the user', error)
    session.remove('TOKEN')
    return 'no-rights'
  }
  session.empty()
  return 'deactivated'
}

/**
 * Signs the same user in again, and returns whether the password was correct. Only the token changes, because
 * the user may have switched to another entity since.
 */
export async function renewSession(password: string): Promise<boolean> {
  const { result, token } = await requestSession(session.text('USER_EMAIL'), password, session.text('domain'))
  if (result === 'success') session.store({ TOKEN: token })
  return result === 'success'
}

async function readTenantUser(answer: SignInAnswer, prefix: string) {
  const rights = await client().get<TenantRightsAnswer>(path`tapi/get_features_by_role/${answer.user_id}`)
  return tenantEntries(prefix, answer, rights.data)
}

async function readOwner(answer: SignInAnswer) {
  const rights = await client().get<OwnerRightsAnswer>('api/get_screen_and_user_data_by_role/', {
    params: { user_id: answer.user_id },
  })
  return ownerEntries(answer, rights.data)
}

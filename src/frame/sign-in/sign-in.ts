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

/** As from the sign-in page, wherever the password is asked for. */
const client = () => pageClient('/login')

async function requestSession(email: string, password: string, prefix: string): Promise<SignInAnswer> {
  const body = { email: email.trim(), password: password.trim(), prefix: `cmp_${prefix}` }
  // A session that has ended says nothing any more.
  const { data } = await client().post('api/sessions/login', body, { headers: { Authorization: false } })
  return data
}

/** Signs in and fills the session record. Answers what became of it; only "signed-in" leaves a session behind. */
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

  // The rights are asked for in the user's own name, so the token has to be there first.
  session.store({ TOKEN: answer.token })
  try {
    const entries = await (prefix === OWNER_DOMAIN ? readOwner(answer) : readTenantUser(answer, prefix))
    if (entries) {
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
 * Renews the session of the same user, and answers whether the password was right. Everything but the token stays: the
 * user may have gone to another entity since signing in.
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

/*
 * Signs users in and lets them replace a forgotten password, all before a session exists. The
 * session calls work on the records that `recordsOf` returns for the prefix in the body. A
 * forgotten password stores a hashed one-time code and mails the plain one. The reset checks that
 * code, then drops it, sets the new password and closes the sessions of every account with the
 * email.
 */
import type { GuestCalls } from '../../engine/call'
import { toMoment } from '../../engine/dates'
import type { Records } from '../../engine/records'
import type { Row } from '../../engine/table'
import { writeMail } from '../../mechanisms/outbox'
import { hashPassword, isPassword, makeCode, newPassword } from '../../session/passwords'
import { closeSessions, findByPassword, openSession, usersWithEmail, userTable } from '../../session/sessions'
import { placeCalls } from './places'

const MINUTES_VALID = 15
const TRIES = 5

/** Calls that need no session. */
export const guestCalls: GuestCalls = {
  ...placeCalls,

  'POST sessions/login': ({ body, recordsOf }) => {
    const records = recordsOf(body.prefix)
    const user = findByPassword(records, body.email, body.password)
    if (!user) return { result: 'failure' }
    return {
      result: 'success',
      token: openSession(records, user),
      user_id: user.id,
      user_email: user.email,
      user_name: user.name,
    }
  },
  'POST sessions/forgot_password': ({ body, recordsOf, now }) => {
    const records = recordsOf(body.prefix)
    const [user] = usersWithEmail(records, body.email)
    const issued = user && codeOf(records, user.id)
    // A valid code with 2 attempts left passes those 2 on, and one with none left blocks new codes
    // until it expires. Without a valid code, the count starts at 5.
    const tries = issued && isValid(issued, now) ? Number(issued.tries) : TRIES
    // While the previous code is valid, a new one only gets the attempts that were left. Otherwise codes
    // could be guessed without limit.
    if (user && tries > 0) {
      const code = makeCode()
      // `codeOf` reads only the first match, so the old code has to go before the new one is
      // stored.
      dropCode(records, user.id)
      records.insert('one_time_codes', {
        user_id: user.id,
        tenant: records.tenant,
        code: hashPassword(code, 1024),
        expires_at: toMoment(new Date(now.getTime() + MINUTES_VALID * 60_000)),
        tries,
      })
      writeMail(records, { kind: 'forgot_password', to: [user.email], parameters: { code } })
    }
    // Unknown emails get the same response, so that no one can find out who has an account.
    return { result: 'success' }
  },
  'POST sessions/reset_password': ({ body, recordsOf, now }) => {
    const records = recordsOf(body.prefix)
    const [user] = usersWithEmail(records, body.email)
    const issued = user && codeOf(records, user.id)
    // Checked before the code is compared, so even the right code fails once it has expired or its
    // attempts are used up.
    if (!issued || Number(issued.tries) < 1 || !isValid(issued, now)) return { result: 'failure' }
    if (!isPassword(issued.code, String(body.code ?? '').trim())) {
      records.update('one_time_codes', issued.id, { tries: Number(issued.tries) - 1 })
      return { result: 'failure' }
    }
    // Made before the code is dropped: if this throws, the code can still be used.
    const password = newPassword(body.password)
    dropCode(records, user.id)
    for (const { id } of usersWithEmail(records, body.email)) {
      records.update(userTable(records.tenant), id, { password })
      closeSessions(records, id)
    }
    return { result: 'success' }
  },
}

const codeOf = (records: Records, user: number): Row | undefined =>
  records.where('one_time_codes', { user_id: user, tenant: records.tenant })[0]

/**
 * Compares two texts written by `toMoment`, which relies on their order as text being their order
 * in time. The last moment still counts as valid.
 */
const isValid = ({ expires_at }: Row, now: Date) => String(expires_at) >= toMoment(now)

function dropCode(records: Records, user: number) {
  const issued = codeOf(records, user)
  if (issued) records.remove('one_time_codes', issued.id)
}

import { randomBytes, randomInt, scryptSync, timingSafeEqual } from 'node:crypto'
import { Refusal } from '../engine/refusal'

const LENGTH = 32

/** Returns a password in its stored form: "cost$salt$hash". Sample passwords have a lower cost. */
export function hashPassword(password: string, cost = 16384): string {
  const salt = randomBytes(16).toString('hex')
  return [cost, salt, scryptSync(password, salt, LENGTH, { N: cost }).toString('hex')].join('$')
}

export function isPassword(stored: unknown, password: string): boolean {
  const [cost = '', salt = '', hash = ''] = String(stored ?? '').split('$')
  if (!hash) return false
  return timingSafeEqual(scryptSync(password, salt, LENGTH, { N: Number(cost) }), Buffer.from(hash, 'hex'))
}

const LETTERS = 'abcdefghjkmnpqrstuvwxyzABCDEFGHJKLMNPQRSTUVWXYZ23456789'

/** Returns a random password without characters that look alike. */
export const makePassword = (length = 12) =>
  Array.from({ length }, () => LETTERS[randomInt(LETTERS.length)]).join('')

/** Returns six random digits. */
export const makeCode = () => String(randomInt(1_000_000)).padStart(6, '0')

/** Returns the stored form of a password that a user has chosen. Throws if it is too short. */
export function newPassword(password: unknown): string {
  const text = String(password ?? '').trim()
  if (text.length < 8) throw new Refusal(422, 'A password needs at least 8 characters.')
  return hashPassword(text)
}

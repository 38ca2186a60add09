import { session } from '../session/session'

/** Returns a user's name without the employee number, which is stored in front of it for employees. */
export const calledName = (stored: string, employeeNumber: string) => {
  const number = `${employeeNumber} - `
  return stored.startsWith(number) ? stored.slice(number.length) : stored
}

/** Returns the first and last name of an employee. */
export const fullName = ({ name, last_name }: { name: string | null; last_name?: string | null }) =>
  [name, last_name].filter(Boolean).join(' ')

/** Returns the initials of the first and last name, or of the only one. */
export function initials(name: string): string {
  const names = name.trim().split(/\s+/)
  const letters = [names[0], names.length > 1 ? names.at(-1) : ''].map(
    (part) => Array.from(part ?? '')[0] ?? '',
  )
  return letters.join('').toUpperCase()
}

/** Returns the name of the signed-in user. */
export const ownName = () => calledName(session.text('USER_NAME'), session.text('LOGGED_EMP_NO'))

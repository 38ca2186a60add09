import { session } from '../session/session'

/** What a person is called: the names of users made from employees are stored with the employee number before them. */
export const calledName = (stored: string, employeeNumber: string) => {
  const number = `${employeeNumber} - `
  return stored.startsWith(number) ? stored.slice(number.length) : stored
}

/** What an employee is called. */
export const fullName = ({ name, last_name }: { name: string | null; last_name?: string | null }) =>
  [name, last_name].filter(Boolean).join(' ')

/** The letters that stand for a person: first and last name, or what there is. */
export function initials(name: string): string {
  const names = name.trim().split(/\s+/)
  const letters = [names[0], names.length > 1 ? names.at(-1) : ''].map(
    (part) => Array.from(part ?? '')[0] ?? '',
  )
  return letters.join('').toUpperCase()
}

/** What the signed-in user is called. */
export const ownName = () => calledName(session.text('USER_NAME'), session.text('LOGGED_EMP_NO'))

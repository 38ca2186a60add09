/*
 * Describes an employee, and gives a name's capital initial, '' for null.
 */
import type { Id } from '@/kit/values/ids'

export interface ActiveEmployee {
  id: Id
  name: string | null
  last_name: string | null
  reporting_to: Id | null
}

export const initialOf = (name: string | null) => (name ?? '').slice(0, 1).toUpperCase()

import type { Id } from '@/kit/values/ids'

export interface ActiveEmployee {
  id: Id
  name: string | null
  last_name: string | null
  reporting_to: Id | null
}

export const fullName = ({ name, last_name }: Pick<ActiveEmployee, 'name' | 'last_name'>) =>
  [name, last_name].filter(Boolean).join(' ')

export const initialOf = (name: string | null) => (name ?? '').slice(0, 1).toUpperCase()

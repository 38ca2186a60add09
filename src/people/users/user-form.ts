import { requires } from '@/kit/fields/required'
import type { Id } from '@/kit/values/ids'
import { blankLine, type ProductLine } from './product-lines'

/** The values of the forms for user accounts. */
export interface UserForm {
  name: string
  email: string
  roles: Id[]
  branch_id: Id | null
  department_id: Id | null
  subdepartment_id: Id | null
  designation_id: Id | null
  /** The products, which are saved separately from the account. */
  lines: ProductLine[]
}

export const blankUser = (): UserForm => ({
  name: '',
  email: '',
  roles: [],
  branch_id: null,
  department_id: null,
  subdepartment_id: null,
  designation_id: null,
  lines: [blankLine()],
})

export const needed = requires((value: unknown) => Boolean(String(value ?? '').trim()) || 'Field is required')

import { emailRule } from '@/kit/fields/email'
import type { Customer } from './customer'

/** Why the form of a customer was refused. */
export const refusalOf = ({ email }: Customer) =>
  emailRule(email) === true ? 'Please fill all mandatory fields' : 'Check the email address'

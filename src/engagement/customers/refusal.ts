import { emailRule } from '@/kit/fields/email'
import type { Customer } from './customer'

/** Returns the message for a customer form with missing or invalid entries. */
export const refusalOf = ({ email }: Customer) =>
  emailRule(email) === true ? 'Please fill all mandatory fields' : 'Check the email address'

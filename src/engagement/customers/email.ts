import type { Customer } from './customer'

const isEmail = (text: string | null) => /^([^\s@]+@[^\s@]+)?$/.test((text ?? '').trim())

/** Rule of a field that holds an e-mail address or nothing. */
export const emailRule = (text: string | null) => isEmail(text) || 'Please enter an e-mail address'

/** Why the form of a customer was refused. */
export const refusalOf = ({ email }: Customer) =>
  isEmail(email) ? 'Please fill all mandatory fields' : 'Please check the e-mail address'

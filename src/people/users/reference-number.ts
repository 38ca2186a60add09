import type { Id } from '@/kit/values/ids'

/**
 * Returns the reference number that links an employee to their user account, if no other has been entered.
 * Employee numbers are unique only within a company, and the tenant may have several.
 */
export const referenceNumber = (empno: string, company: Id) => `${empno}-${company}`

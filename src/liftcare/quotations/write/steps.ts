/*
 * Shares the workbench's steps and binds their scope to `'Quotation'`.
 */
import { scopeIn } from '../../schedules/workbench/steps'

export { STEPS } from '../../schedules/workbench/steps'

export const scopeOf = scopeIn('Quotation')

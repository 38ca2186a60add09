import type { Right } from '../../engine/call'
import type { Records } from '../../engine/records'
import { words } from '../../engine/values'
import { PLATFORM_MODULE, RIGHTS } from '../../session/rights'

/** The modules in which technicians and plain users work. */
const TECHNICIAN = ['LIFT_CARE', 'CHECKLISTS', 'HELP_DESK']
const USER = ['CHECKLISTS', 'HELP_DESK', 'PERFORMANCE', 'CUSTOMERS']

/** Rights to single screens that replace the general rights of a role. */
type Limits = Partial<Record<string, readonly Right[]>>

/** Managers correct the incentives of people below them, but do not see everyone's. */
const OF_MANAGER: Limits = {
  SCN_PAYROLL: [],
  SCN_INCENTIVE_SET_FREQUENCY: [],
  SCN_INCENTIVE_POLICY: ['add_screen', 'edit_screen'],
  SCN_APPRAISAL_SET_APPRAISAL_CYCLE: [],
}
/** Plain users have no access to screens with settings for everyone or with everyone's pay. */
const OF_USER: Limits = Object.fromEntries(
  words(`
    SCN_PAYROLL SCN_INCENTIVE_SET_FREQUENCY SCN_INCENTIVE_POLICY SCN_APPRAISAL_SET_APPRAISAL_CYCLE
    SCN_APPRISALTRENDREPORT SCN_PMS_EMPLOYEE_KPI SCN_PMS_SET_WEIGHTAGE SCN_PMS_SET_TARGET SCN_CUSTOMER_TARGET
    SCN_PMS_KPI_ADDITION SCN_KPI_TYPE SCN_TARGET_TYPE SCN_PERFORMANCE_RATING
  `).map((code) => [code, []]),
)

/** Adds the roles of a tenant: all rights, all but inactivating, and two roles that only read and add. */
export function seedRoles(records: Records) {
  const features = records.all('features').map(({ id }) => id)
  const modules = records.all('modules_rights').filter(({ module_code }) => module_code !== PLATFORM_MODULE)

  const role = (name: string, open: string[] | 'all', rights: readonly Right[], limits: Limits = {}) => {
    const { id } = records.insert('roles', {
      name,
      code: '',
      features: name === 'Admin' ? features : [],
      entity_id: null,
    })
    const granted = modules.filter(({ module_code }) => open === 'all' || open.includes(String(module_code)))
    records.insert('modules_role_right', {
      role_id: id,
      entity_id: null,
      modules: granted.map((module) => ({ id: module.id, active: true })),
      screens: granted.flatMap((module) =>
        records.where('screen_rights', { modules_rights_id: module.id }).map(({ id, screen_code }) => {
          const allowed = limits[String(screen_code)] ?? rights
          return { id, ...Object.fromEntries(RIGHTS.map((right) => [right, allowed.includes(right)])) }
        }),
      ),
    })
    return id
  }
  return {
    admin: role('Admin', 'all', RIGHTS),
    manager: role('Manager', 'all', ['landing', 'add_screen', 'edit_screen'], OF_MANAGER),
    user: role('User', USER, ['landing', 'add_screen'], OF_USER),
    technician: role('Technician', TECHNICIAN, ['landing', 'add_screen']),
  }
}

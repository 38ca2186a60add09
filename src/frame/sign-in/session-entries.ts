import type { Id } from '@/kit/values/ids'
import { isOn } from '@/kit/values/switches'
import {
  OWNER_DOMAIN,
  type Entity,
  type ModuleRight,
  type ScreenRight,
  type SessionEntries,
} from '../session/session'

export interface SignInAnswer {
  result: string
  token: string
  user_id: number
  user_email: string | null
  user_name: string | null
}

interface EmployeeRow {
  id: number
  empno: string
}

/** If a user has none of something, the server sends an empty list, null or nothing at all. */
interface RightsOfUser {
  emp_details?: EmployeeRow[] | null
  modules_by_users?: ModuleRight[] | null
  screen_by_users?: ScreenRight[] | null
  products_by_users?: { product_code: string }[] | null
}

export interface TenantRightsAnswer extends RightsOfUser {
  data: {
    entity_list: { id: Id; name: string | null }[] | null
    roles_list: string[] | null
    product_list: string[] | null
    branch_id: number | null
  }[]
}

export interface OwnerRightsAnswer {
  data: { user_type_code: string | null; common_screen_dataset: ScreenRight[] | null }
}

export interface EntitySwitchAnswer extends RightsOfUser {
  data: { id: number; name: string | null; branch_id: number | null; product_list: string[] | null }
  rating_setting?: { self_rating: unknown }[] | null
  calc_settings?: { show: unknown }[] | null
}

/** Returns the session of a tenant user at sign-in, or null if the user has no entity. */
export function tenantEntries(
  prefix: string,
  answer: SignInAnswer,
  rights: TenantRightsAnswer,
): SessionEntries | null {
  const user = rights.data[0]
  const entities = (user?.entity_list ?? []).map((entity) => ({
    ...entity,
    id: Number(entity.id),
    name: text(entity.name),
  }))
  if (!user || !entities.length) return null
  return {
    entitydata: JSON.stringify(entities),
    ...onlyEntity(entities),
    Self_Rating_Setting: 'yes',
    ...employeeEntries(rights.emp_details),
    ...rightsEntries(rights.modules_by_users, rights.screen_by_users),
    mirovane_product_list: productList(rights, user.product_list),
    features_list: (user.roles_list ?? []).join(','),
    ...userEntries(answer),
    BRANCH_ID: text(user.branch_id),
    domain: prefix,
  }
}

export function ownerEntries(answer: SignInAnswer, { data }: OwnerRightsAnswer): SessionEntries {
  return {
    USER_TYPE: text(data.user_type_code),
    USER_TYPES: text(data.user_type_code),
    ...rightsEntries([], []),
    COMMON_SCREEN_RIGHT_DATASET: JSON.stringify(data.common_screen_dataset ?? []),
    mirovane_product_list: '',
    features_list: '',
    TOKEN: answer.token,
    ...userEntries(answer),
    domain: OWNER_DOMAIN,
  }
}

/** Returns what changes in the session when the user switches to another entity. */
export function switchEntries(answer: EntitySwitchAnswer): SessionEntries {
  const selfRating = answer.rating_setting?.[0]
  const calculation = answer.calc_settings?.[0]
  return {
    Self_Rating_Setting: !selfRating || isOn(selfRating.self_rating) ? 'yes' : 'no',
    kpi_calc: !calculation || isOn(calculation.show) ? 'yes' : 'no',
    ...employeeEntries(answer.emp_details),
    mirovane_product_list: productList(answer, answer.data.product_list),
    ...rightsEntries(answer.modules_by_users, answer.screen_by_users),
    USER_ID: text(answer.data.id),
    USER_NAME: text(answer.data.name),
    BRANCH_ID: text(answer.data.branch_id),
  }
}

/** Selects the entity if the user has only one. */
export function onlyEntity(entities: Entity[]): SessionEntries {
  const [entity, ...others] = entities
  return entity && !others.length ? { ENTITY_ID: String(entity.id), entity_name: entity.name } : {}
}

/** Adds the status and name of its module to each screen right, so that screens need not look them up. */
export function rightsEntries(
  modules: RightsOfUser['modules_by_users'],
  screens: RightsOfUser['screen_by_users'],
): SessionEntries {
  const moduleOf = new Map(modules?.map((module) => [String(module.id), module]))
  const withModule = (screens ?? []).map((screen) => {
    const module = moduleOf.get(String(screen.modules_rights_id))
    return { ...screen, hide_all: module?.active ?? false, module_name: module?.module_name ?? false }
  })
  return {
    MODULE_RIGHTS_DATASET: JSON.stringify(modules ?? []),
    SCREEN_RIGHT_DATASET: JSON.stringify(withModule),
  }
}

const userEntries = (answer: SignInAnswer): SessionEntries => ({
  USER_ID: text(answer.user_id),
  USER_EMAIL: text(answer.user_email),
  USER_NAME: text(answer.user_name),
})

function employeeEntries(employees: RightsOfUser['emp_details']): SessionEntries {
  const employee = employees?.[0]
  return { LOGGED_EMP_ID: text(employee?.id ?? 0), LOGGED_EMP_NO: text(employee?.empno ?? 0) }
}

/** Returns the products granted to the user, or those of the tenant if there are none. */
function productList({ products_by_users: granted }: RightsOfUser, products: string[] | null): string {
  return (granted?.length ? granted.map((row) => row.product_code) : (products ?? [])).join(',')
}

const text = (value: string | number | null | undefined) => String(value ?? '')

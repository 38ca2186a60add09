import { table } from '../engine/schema'
import { COMMON } from '../engine/store'
import type { Row, Rows } from '../engine/table'
import { folded, toBoolean } from '../engine/values'

const companiesOf = (records: Rows, client: unknown) => records.holding('entities', 'client_id', client)

/** Returns what is wrong with a client's sub-domain, which is part of its web address. */
function faultOfClient(fields: Record<string, unknown>, records: Rows, row?: Row): string | undefined {
  const { sub_domain, active = true } = { ...row, ...fields }
  if (active === false || !Object.keys(fields).length) return
  const domain = folded(sub_domain)
  if (!/^[a-z\d][\w-]*$/.test(domain))
    return 'Use only letters, digits and hyphens in the sub-domain, and begin with a letter or digit.'
  if (domain === COMMON) return "Can't choose admin as Sub-Domain!"
  return isTaken('clients', 'sub_domain', fields, records, row) ? 'Subdomain Already exists!' : undefined
}

/** Returns a message if a platform user already signs in with this email. */
function faultOfAddress({ email }: Record<string, unknown>, records: Rows, row?: Row): string | undefined {
  if (!email || folded(email) === folded(row?.email)) return
  const isKnown = records.all('common_users').some((user) => folded(user.email) === folded(email))
  return isKnown ? 'E-Mail ID exists!' : undefined
}

/** Returns a message if another active partner or a platform user has this email. */
function faultOfPartner(fields: Record<string, unknown>, records: Rows, row?: Row): string | undefined {
  return isTaken('partners', 'email', fields, records, row)
    ? 'E-Mail ID exists!'
    : faultOfAddress(fields, records, row)
}

/** Whether another active record has the value that this one would have after the change. */
function isTaken(table: string, field: string, fields: Record<string, unknown>, records: Rows, row?: Row) {
  const { active = true, [field]: value }: Record<string, unknown> = { ...row, ...fields }
  if (!Object.keys(fields).length || active === false || !folded(value)) return false
  return records
    .where(table, { active: true })
    .some((other) => other.id !== row?.id && folded(other[field]) === folded(value))
}

/** Returns a message if another active record has this code. Menus and rights refer to codes. */
const faultOfCode = (table: string) => (fields: Record<string, unknown>, records: Rows, row?: Row) =>
  isTaken(table, 'code', fields, records, row) ? 'This code already exists.' : undefined

const NEEDED = 'This has to stay as it is. Without it, no one could set rights.'

/** Whether a row stays active and passes `isWhole` after the change. `fields` is empty if it is removed. */
const stays = (fields: Record<string, unknown>, row: Row, isWhole: (next: Row) => boolean) =>
  Object.keys(fields).length > 0 && fields.active !== false && isWhole({ ...row, ...fields })

/** Protects the platform owner's right to see and edit the screen where rights are set. */
function faultOfRight(fields: Record<string, unknown>, records: Rows, row?: Row): string | undefined {
  const isKey =
    records.get('usertypes', row?.user_types_id)?.code === 'ADMIN' &&
    records.get('screen_rights', row?.screen_rights_id)?.screen_code === 'COMMON_SCN_USER_TYPE'
  if (!row || !isKey) return
  return stays(fields, row, (next) => toBoolean(next.landing) && toBoolean(next.edit_screen))
    ? undefined
    : NEEDED
}

const faultOfType = (fields: Record<string, unknown>, records: Rows, row?: Row) =>
  row?.code !== 'ADMIN' || stays(fields, row, ({ code }) => code === 'ADMIN')
    ? faultOfCode('usertypes')(fields, records, row)
    : NEEDED

/** Keeps the last platform owner active and of type ADMIN, and checks that the email is free. */
function faultOfUser(fields: Record<string, unknown>, records: Rows, row?: Row): string | undefined {
  const isOwner = (user: Row) => records.get('usertypes', user.user_types_id)?.code === 'ADMIN'
  const owners = records.where('common_users', { active: true }).filter(isOwner)
  const isLast = row && owners.length === 1 && owners[0]?.id === row.id
  return isLast && !stays(fields, row, isOwner) ? NEEDED : faultOfAddress(fields, records, row)
}

export const admin = {
  clients: table(
    `
    name person_name email sub_domain place industry[]>industry product_ids[]>product assets[]>assets
    client_type noof_companies country financial_year currency timezone currency_type frequency
    bill_start_date bill_end_date
  `,
    {
      screen: 'COMMON_SCN_CLIENT',
      body: 'client',
      names: {
        industry_list: 'industry',
        product_list: 'product_ids',
        entity_list: ({ id }, records) => companiesOf(records, id).map(({ name }) => name),
        subscription: ({ frequency, bill_end_date }) =>
          bill_end_date
            ? `${frequency ?? ''} until ${String(bill_end_date).split('-').reverse().join('-')}`.trim()
            : '',
      },
      lists: `
        name person_name email sub_domain industry_list product_list entity_list client_type subscription
      `,
      record: `
        name person_name email sub_domain industry product_ids assets client_type noof_companies country
        financial_year currency timezone currency_type frequency bill_start_date bill_end_date
      `,
      fault: faultOfClient,
      client: 'id',
      common: true,
    },
  ),
  entities: table('client_id>clients name email country financial_year currency timezone', {
    screen: 'COMMON_SCN_CLIENT',
    title: 'name',
    owner: 'client_id',
    names: { sub_domain: 'client_id.sub_domain' },
    client: 'client_id',
    common: true,
  }),
  industry: table('name', { screen: 'COMMON_SCN_INDUSTRY', body: 'industries', common: true }),
  product: table('name code', { screen: 'COMMON_SCN_PRODUCT', fault: faultOfCode('product'), common: true }),
  assets: table('name', { screen: 'COMMON_SCN_ASSETS', body: 'asset', common: true }),
  // Each tenant has its own processes, which start as copies of the platform's.
  process: table('name', { screen: 'SCN_PROCESS COMMON_SCN_LIBRARY' }),
  kpiroles: table('name', { screen: 'COMMON_SCN_LIBRARY', common: true }),
  tbl_tkt_service: table('name description', { screen: 'COMMON_SCN_SERVICE_CATEGORY', common: true }),
  // Pictures for templates. Template authors can add some too, so the right for the library is enough.
  image: table('name file>uploads', {
    screen: 'COMMON_SCN_IMAGE COMMON_SCN_LIBRARY',
    names: { file: 'file.name' },
    common: true,
  }),
  partners: table('name email country currency timezone contact industry[]>industry company_name approval', {
    screen: 'COMMON_SCN_PARTNER',
    body: 'partner',
    fault: faultOfPartner,
    platform: true,
    common: true,
  }),
  common_users: table('name email password user_types_id>usertypes', {
    screen: 'COMMON_SCN_USERS',
    body: 'commonuser',
    fault: faultOfUser,
    names: { code: 'user_types_id.code' },
    platform: true,
    common: true,
  }),
  usertypes: table('code name', {
    screen: 'COMMON_SCN_USER_TYPE',
    title: 'name',
    fault: faultOfType,
    common: true,
  }),
  common_rights: table(
    `
    user_types_id>usertypes screen_rights_id>screen_rights landing add_screen edit_screen delete_screen
  `,
    {
      screen: 'COMMON_SCN_USER_TYPE',
      names: { screen_code: 'screen_rights_id.screen_code' },
      fault: faultOfRight,
      platform: true,
      common: true,
    },
  ),
  features: table('name code', { screen: 'COMMON_SCN_FEATURE', blank: true, common: true, by: 'active' }),
  modules_rights: table('module_code module_name', {
    screen: 'COMMON_SCN_MODULES',
    title: 'module_name',
    common: true,
  }),
  screen_rights: table('screen_code screen_name modules_rights_id>modules_rights', {
    screen: 'COMMON_SCN_MODULES',
    title: 'screen_name',
    owner: 'modules_rights_id',
    common: true,
  }),
}

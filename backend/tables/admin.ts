import { table } from '../engine/schema'

export const admin = {
  clients: table(
    `
    name person_name email sub_domain industry[]>industry product_ids[]>product assets[]>assets
    client_type noof_companies currency_type frequency bill_start_date bill_end_date
  `,
    {
      screen: 'COMMON_SCN_CLIENT',
      body: 'client',
      names: { industry_list: 'industry', product_list: 'product_ids' },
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
  product: table('name code', { screen: 'COMMON_SCN_PRODUCT', common: true }),
  assets: table('name', { screen: 'COMMON_SCN_ASSETS', body: 'asset', common: true }),
  // Each tenant has processes of its own, which begin as those of the platform.
  process: table('name', { screen: 'SCN_PROCESS COMMON_SCN_LIBRARY' }),
  kpiroles: table('name', { screen: 'COMMON_SCN_LIBRARY', common: true }),
  tbl_tkt_service: table('name description', { screen: 'COMMON_SCN_SERVICE_CATEGORY', common: true }),
  image: table('name file>uploads', { screen: 'COMMON_SCN_IMAGE', common: true }),
  partners: table('name email country currency timezone contact industry[]>industry company_name approval', {
    screen: 'COMMON_SCN_PARTNER',
    body: 'partner',
    platform: true,
    common: true,
  }),
  common_users: table('name email password user_types_id>usertypes', {
    screen: 'COMMON_SCN_USERS',
    body: 'commonuser',
    names: { code: 'user_types_id.code' },
    platform: true,
    common: true,
  }),
  usertypes: table('code name', { screen: 'COMMON_SCN_USER_TYPE', title: 'name', common: true }),
  common_rights: table(
    `
    user_types_id>usertypes screen_rights_id>screen_rights landing add_screen edit_screen delete_screen
  `,
    {
      screen: 'COMMON_SCN_USER_TYPE',
      names: { screen_code: 'screen_rights_id.screen_code' },
      platform: true,
      common: true,
    },
  ),
  features: table('name code', { screen: 'COMMON_SCN_FEATURE', common: true, by: 'active' }),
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

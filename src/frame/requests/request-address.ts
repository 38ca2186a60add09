import type { Addresses } from '@/settings'

/** The calls that every page sends to the analytics service. */
export const ANALYTICS_ADDRESSES = new Set([
  'analytics_users',
  'analytics_users_add',
  'analytics_users_edit',
  'analytics_users_delete',
  'analytics_users_soft_delete',
  'analytics_token_update',
  'get_collection/data',
  'update_sync_datas',
  'form_master_sync_add',
  'analytics_verify_token',
])

/** Pages that use the platform API, by the first part of their path. */
const PLATFORM_PAGES = new Set([
  'admin_skills_add',
  'admin_role_assignments_add',
  'admin_desig_landing_add',
  'admin_dept_landing_add',
  'forgotpassword_admin',
  'admin_function_landing_add',
  'library',
  'partner',
  'user_type',
  'common_rights',
  'Common_user',
  'Common_user_edit',
  'Common_user_add',
  'template_process',
  'checklist_template',
  'task_template',
  'subtask_template',
  'client',
  'Industry',
  'product',
  'process',
  'kpiroles',
  'tkt_service_category',
  'image',
  'modules',
  'addmodules',
  'editmodules',
  'addscreen',
  'editscreen',
  'dashboard_landing',
  'Assets',
  'subscription',
  'discount_mstr',
  'lead_landing',
  'lead_add',
  'lead_edit',
  'lead_source_landing',
  'campaign_landing',
  'pellix_to_postgres',
])

/** Pages whose requests already contain "tapi/" or "api/". */
const BARE_ORIGIN_PAGES = new Set([
  'admin_desig_landing',
  'admin_dept_landing',
  'admin_role_assignments_group',
  'admin_role_assignments_landing',
  'admin_skills_landing',
  'admin_skills_group',
  'admin_function_landing',
  'checklist_Template_page',
  'kpi_additions',
  'templatelibrary',
  'checklist_Template_page_test',
  'login',
  'forgotpassword',
  'forgotpassword_profile',
  'appraisal_add',
])

/** Returns the first part of a path. */
const pageSegment = (path: string) => path.split('/')[1] ?? ''

/** Returns the full address for a request of `$http`. The page that sends it decides which API it goes to. */
export function requestAddress(pagePath: string, address: string, to: Addresses): string {
  const page = pageSegment(pagePath)
  if (isAnalyticsCall(page, address)) return to.analyticsBase + address
  if (PLATFORM_PAGES.has(page)) return `${to.bareOrigin}api/${address}`
  if (BARE_ORIGIN_PAGES.has(page)) return to.bareOrigin + address
  return `${to.bareOrigin}tapi/${address}`
}

function isAnalyticsCall(page: string, address: string): boolean {
  if (ANALYTICS_ADDRESSES.has(address)) return true
  const segment = address.split('/')[0] ?? ''
  return page === 'kpi_bots' && segment !== 'entities' && segment !== 'getUserRoles'
}

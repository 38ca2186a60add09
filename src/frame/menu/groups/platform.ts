import {
  mdiAccountMultipleOutline,
  mdiBookshelf,
  mdiDatabaseCogOutline,
  mdiDomain,
  mdiPackageVariant,
} from '@mdi/js'
import type { MenuItem } from '../menu-filter'
import { anyProduct, group, platform, withIcon } from '../menu-items'

/** The menu of the platform owner. */
export const platformMenu: MenuItem[] = [
  withIcon(mdiDomain, platform('Clients', '/client', 'COMMON_SCN_CLIENT')),
  withIcon(
    mdiAccountMultipleOutline,
    group('Partners and users', [
      platform('Partners', '/partner', 'COMMON_SCN_PARTNER'),
      platform('Common users', '/Common_user', 'COMMON_SCN_USERS'),
      platform('User types', '/user_type', 'COMMON_SCN_USER_TYPE'),
      platform('Common rights', '/common_rights', 'COMMON_SCN_USER_TYPE'),
    ]),
  ),
  withIcon(
    mdiPackageVariant,
    group('Products and rights', [
      platform('Products', '/product', 'COMMON_SCN_PRODUCT'),
      platform('Modules and screens', '/modules', 'COMMON_SCN_MODULES'),
      platform('Features', '/feature', 'COMMON_SCN_FEATURE'),
    ]),
  ),
  withIcon(
    mdiBookshelf,
    group('Templates', [
      anyProduct(
        'Template library',
        '/checklist_Template_page',
        'SCN_TEMPLATE_LIBRARY',
        'COMMON_SCN_LIBRARY',
      ),
      anyProduct(
        'Checklists and KPIs to adopt',
        '/templatelibrary',
        'SCN_TEMPLATE_LIBRARY',
        'COMMON_SCN_LIBRARY',
      ),
      platform('Checklist templates', '/template_process', 'COMMON_SCN_LIBRARY'),
    ]),
  ),
  withIcon(
    mdiDatabaseCogOutline,
    group('Platform lists', [
      platform('Industries', '/Industry', 'COMMON_SCN_INDUSTRY'),
      platform('Service categories', '/tkt_service_category', 'COMMON_SCN_SERVICE_CATEGORY'),
      platform('Assets', '/Assets', 'COMMON_SCN_ASSETS'),
      platform('Images', '/image', 'COMMON_SCN_IMAGE'),
      platform('Designations', '/admin_desig_landing', 'COMMON_SCN_LIBRARY'),
      platform('Departments', '/admin_dept_landing', 'COMMON_SCN_LIBRARY'),
      platform('Functions', '/admin_function_landing', 'COMMON_SCN_LIBRARY'),
      platform('Skills groups', '/admin_skills_group', 'COMMON_SCN_LIBRARY'),
    ]),
  ),
]

import {
  mdiAccountKeyOutline,
  mdiAccountMultipleOutline,
  mdiBadgeAccountHorizontalOutline,
  mdiBookPlusOutline,
  mdiBookshelf,
  mdiClipboardTextOutline,
  mdiDatabaseCogOutline,
  mdiDomain,
  mdiFactory,
  mdiFunctionVariant,
  mdiHandshakeOutline,
  mdiHeadCogOutline,
  mdiImageMultipleOutline,
  mdiMonitorLock,
  mdiPackageVariant,
  mdiShapeOutline,
  mdiShieldAccountOutline,
  mdiShieldKeyOutline,
  mdiToggleSwitchOutline,
  mdiToolboxOutline,
} from '@mdi/js'
import type { MenuItem } from '../menu-filter'
import { group, library, platform } from '../menu-items'

/** What the platform owner works with. */
export const platformMenu: MenuItem[] = [
  platform('Tenants', mdiDomain, '/client', 'COMMON_SCN_CLIENT'),
  group('Partners and users', mdiAccountMultipleOutline, [
    platform('Partners', mdiHandshakeOutline, '/partner', 'COMMON_SCN_PARTNER'),
    platform('Common users', mdiAccountKeyOutline, '/Common_user', 'COMMON_SCN_USERS'),
    platform('User types', mdiShieldAccountOutline, '/user_type', 'COMMON_SCN_USER_TYPE'),
    platform('Common rights', mdiShieldKeyOutline, '/common_rights', 'COMMON_SCN_USER_TYPE'),
  ]),
  group('Products and rights', mdiPackageVariant, [
    platform('Products', mdiPackageVariant, '/product', 'COMMON_SCN_PRODUCT'),
    platform('Modules and screens', mdiMonitorLock, '/modules', 'COMMON_SCN_MODULES'),
    platform('Features', mdiToggleSwitchOutline, '/feature', 'COMMON_SCN_FEATURE'),
  ]),
  group('Templates', mdiBookshelf, [
    library(
      'Template library',
      mdiBookshelf,
      '/checklist_Template_page',
      'SCN_TEMPLATE_LIBRARY',
      'COMMON_SCN_LIBRARY',
    ),
    library(
      'Checklists and KPIs to adopt',
      mdiBookPlusOutline,
      '/templatelibrary',
      'SCN_TEMPLATE_LIBRARY',
      'COMMON_SCN_LIBRARY',
    ),
    platform('Checklist templates', mdiClipboardTextOutline, '/template_process', 'COMMON_SCN_LIBRARY'),
  ]),
  group('Platform lists', mdiDatabaseCogOutline, [
    platform('Industries', mdiFactory, '/Industry', 'COMMON_SCN_INDUSTRY'),
    platform('Service categories', mdiShapeOutline, '/tkt_service_category', 'COMMON_SCN_SERVICE_CATEGORY'),
    platform('Assets', mdiToolboxOutline, '/Assets', 'COMMON_SCN_ASSETS'),
    platform('Images', mdiImageMultipleOutline, '/image', 'COMMON_SCN_IMAGE'),
    platform('Designations', mdiBadgeAccountHorizontalOutline, '/admin_desig_landing', 'COMMON_SCN_LIBRARY'),
    platform('Departments', mdiDomain, '/admin_dept_landing', 'COMMON_SCN_LIBRARY'),
    platform('Functions', mdiFunctionVariant, '/admin_function_landing', 'COMMON_SCN_LIBRARY'),
    platform('Skills groups', mdiHeadCogOutline, '/admin_skills_group', 'COMMON_SCN_LIBRARY'),
  ]),
]

/*
 * Collects the routes of all masters in this folder into one array. The organisation masters are
 * described by their screens alone; their definitions are imported later, through the function
 * passed along with them.
 */
import { mastersRoutes } from '@/frame/masters/routes'
import { organisationScreens } from './definitions/screens'
import { roleAssignmentsRoutes } from './role-assignments/routes'
import { roleRoutes } from './roles/routes'
import { salesSettingRoutes } from './sales-setting/routes'
import { skillsRoutes } from './skills/routes'

export const routes = [
  ...mastersRoutes(
    organisationScreens,
    async () => (await import('./definitions/organisation-masters')).organisationMasters,
  ),
  ...roleRoutes,
  ...roleAssignmentsRoutes,
  ...skillsRoutes,
  ...salesSettingRoutes,
]

import { branch } from './definitions/branch'
import { businessFunction } from './definitions/function'
import { category } from './definitions/category'
import { channel } from './definitions/channel'
import { competency } from './definitions/competency'
import { department } from './definitions/department'
import { designation } from './definitions/designation'
import { division } from './definitions/division'
import { jewellery } from './definitions/jewellery'
import { kpiType } from './definitions/kpi-type'
import { region } from './definitions/region'
import { segment } from './definitions/segment'
import { skillsGroup } from './definitions/skills-group'
import { store } from './definitions/store'
import { subchannel } from './definitions/subchannel'
import { subdepartment } from './definitions/subdepartment'
import { subdivision } from './definitions/subdivision'
import { targetType } from './definitions/target-type'
import { uom } from './definitions/uom'
import { masterRoutes } from '@/frame/masters/routes'
import { roleAssignmentsRoutes } from './role-assignments/routes'
import { roleRoutes } from './roles/routes'
import { salesSettingRoutes } from './sales-setting/routes'
import { skillsRoutes } from './skills/routes'

export const organisationMasters = [
  branch,
  department,
  subdepartment,
  designation,
  region,
  division,
  subdivision,
  category,
  channel,
  subchannel,
  segment,
  store,
  uom,
  jewellery,
  kpiType,
  targetType,
  businessFunction,
  competency,
  skillsGroup,
]

export const routes = [
  ...organisationMasters.flatMap(masterRoutes),
  ...roleRoutes,
  ...roleAssignmentsRoutes,
  ...skillsRoutes,
  ...salesSettingRoutes,
]

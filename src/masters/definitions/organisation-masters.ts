/*
 * Gathers the definitions of the organisation's masters into one object, so that other code can
 * reach them by key or go through them together.
 */
import { branch } from './branch'
import { department } from './department'
import { subdepartment } from './subdepartment'
import { designation } from './designation'
import { region } from './region'
import { division } from './division'
import { subdivision } from './subdivision'
import { category } from './category'
import { channel } from './channel'
import { subchannel } from './subchannel'
import { segment } from './segment'
import { store } from './store'
import { uom } from './uom'
import { jewellery } from './jewellery'
import { kpiType } from './kpi-type'
import { targetType } from './target-type'
import { businessFunction } from './function'
import { competency } from './competency'
import { skillsGroup } from './skills-group'

/**
 * The keys are the same as in `organisationScreens`, not the table names: `kpiType` stands for the
 * table `kpi_type`, and `businessFunction` for `functions`.
 */
export const organisationMasters = {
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
}

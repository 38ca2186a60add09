/*
 * Collects the masters under one object, so that code can go through all of them. Processes and
 * KPI roles, which have no page of their own, are not included.
 */
import { asset } from './asset'
import { commonUser } from './common-user'
import { feature } from './feature'
import { industry } from './industry'
import { product } from './product'
import { serviceCategory } from './service-category'
import { businessFunction, department, designation, skillsGroup } from './typed-names'
import { userType } from './user-type'

export const platformMasters = {
  industry,
  serviceCategory,
  product,
  asset,
  userType,
  commonUser,
  feature,
  designation,
  department,
  businessFunction,
  skillsGroup,
}

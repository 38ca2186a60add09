import type { Id } from '@/kit/values/ids'
import { restoreBlanks } from '@/kit/forms/restore-blanks'
import { routeParts, type RouteRow } from '../route-parts'
import { employeeForm, type EmployeeForm, type EmployeeRecord } from './employee-form'

/** Returns a coordinate as a string, or null if it is empty, zero or not a number. */
const coordinate = (value: string) => (Number(value) ? value.trim() : null)

/** Returns the fields that are sent for new and for changed employees. */
function employeeBody(form: EmployeeForm) {
  const {
    refno: _refno,
    fills_position: _fills,
    tbd_id: _position,
    facebook_link,
    instagram_link,
    twitter_link,
    pinterest_link,
    appraisers,
    ...fields
  } = form
  const [appraiser1 = null, appraiser2 = null, appraiser3 = null] = appraisers
  return {
    ...fields,
    name: form.name.trim(),
    email: form.email.trim(),
    empno: form.empno.trim(),
    social_media_list: [{ facebook_link, instagram_link, twitter_link, pinterest_link }],
    appraisers: appraisers.length,
    appraiser1,
    appraiser2,
    appraiser3,
    emergency_contact: form.emergency_contact || null,
    latitude: coordinate(form.latitude),
    longitude: coordinate(form.longitude),
  }
}

export interface NewEmployeeContext {
  entity: string
  routes: readonly RouteRow[]
  /** TBD positions that the new employee can take over. */
  positions: readonly { id: Id; empno: string }[]
  /** Whether the employee already has a user account. */
  isUser: boolean
}

/** Builds the record of a new employee. The areas and locations follow from the chosen routes. */
export const newEmployee = (
  form: EmployeeForm,
  { entity, routes, positions, isUser }: NewEmployeeContext,
) => ({
  ...employeeBody(form),
  ...routeParts(routes, form.route_id),
  refno: form.refno.trim() || null,
  tbd: false,
  tbd_id: form.fills_position ? form.tbd_id : null,
  tbd_position: (form.fills_position && positions.find(({ id }) => id === form.tbd_id)?.empno) || null,
  is_user: isUser,
  entity: [entity],
  entity_id: entity,
})

/**
 * Builds the record of a changed employee. It also clears the fields that mark an employee as just imported.
 */
export function changedEmployee(form: EmployeeForm, loaded: EmployeeRecord, userId: string) {
  const body = employeeBody(form)
  const hadNoNumber = Array.isArray(loaded.mobile) && loaded.mobile.length === 0
  return {
    ...restoreBlanks(body, employeeBody(employeeForm(loaded)), loaded),
    // Keep the saved format, a string or a list: charts show this value as it is.
    ...(typeof loaded.week_off === 'string' && { week_off: body.week_off.join(', ') }),
    // For an employee without numbers, the form shows an empty one, which is not saved.
    ...(hadNoNumber && { mobile: body.mobile.filter(({ number }) => number) }),
    // Always sent as lists, even if the record has none, because other readers expect lists.
    social_media_list: body.social_media_list,
    secondary_branch: body.secondary_branch,
    secondary_route: body.secondary_route,
    updated_by: userId,
    emp_up_id: '',
    upload_flag: false,
    brellis_flg: true,
  }
}

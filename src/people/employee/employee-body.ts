import type { Id } from '@/kit/values/ids'
import { blanksAsRead } from '@/kit/forms/blanks-as-read'
import { routeParts, type RouteRow } from '../route-parts'
import { employeeForm, type EmployeeForm, type EmployeeRecord } from './employee-form'

/** A coordinate as the record keeps it: as text, and nothing for an empty or zero one. */
const coordinate = (value: string) => (Number(value) ? value.trim() : null)

/** What a new and a changed employee have in common. */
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
  /** Open positions to choose from. */
  positions: readonly { id: Id; empno: string }[]
  /** The employee already has a user account. */
  isUser: boolean
}

/** A new employee works where the chosen routes lead. */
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

/** Saving also takes the marks of a workbook import off the employee. */
export function changedEmployee(form: EmployeeForm, loaded: EmployeeRecord, userId: string) {
  const body = employeeBody(form)
  const hadNoNumber = Array.isArray(loaded.mobile) && loaded.mobile.length === 0
  return {
    ...blanksAsRead(body, employeeBody(employeeForm(loaded)), loaded),
    // One text or a list, as it is stored: charts show it as it stands.
    ...(typeof loaded.week_off === 'string' && { week_off: body.week_off.join(', ') }),
    // The form opens with an empty number to type in.
    ...(hadNoNumber && { mobile: body.mobile.filter(({ number }) => number) }),
    // Always lists, although the record may have none: others read them as such.
    social_media_list: body.social_media_list,
    secondary_branch: body.secondary_branch,
    secondary_route: body.secondary_route,
    updated_by: userId,
    emp_up_id: '',
    upload_flag: false,
    brellis_flg: true,
  }
}

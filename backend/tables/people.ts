/*
 * Declares the tables for employees and user accounts, with their histories and settings. An
 * account is tied to an employee by a reference number, `refno` on one side and `emp_ref_no` on
 * the other, and not by id. Two checks guard this identity: one keeps a changed reference number
 * unique among colleagues, the other keeps an email unique among users who share an entity. Both
 * return a message to reject the change, or undefined to accept it. Names and counts of related
 * records are calculated from other rows through `records`.
 */
import { fullName } from '../engine/people'
import { table } from '../engine/schema'
import type { Row, Rows } from '../engine/table'
import { folded, toIds, words } from '../engine/values'

/** Returns the names of the records that a field refers to, separated by commas. */
const namesIn = (table: string, field: string, title: string) => (row: Row, records: Rows) =>
  toIds(row[field])
    .flatMap((id) => records.get(table, id)?.[title] ?? [])
    .join(', ')

/** Returns a message if a colleague has the new reference number, which links to a user account. */
function identityFault({ refno }: Record<string, unknown>, records: Rows, row?: Row): string | undefined {
  // Only an existing employee who gets a different, non-blank number goes on to the search.
  // Leaving early for an unchanged number is necessary, because the search below does not skip the
  // employee's own row, which would then match itself and block every save that sends the number
  // along.
  if (!row || !folded(refno) || folded(refno) === folded(row.refno)) return undefined
  // The entity comes from the stored row, not from the submitted fields, so the request cannot
  // choose which colleagues are compared. The same number may exist in another entity.
  return records
    .where('employee', { entity_id: row.entity_id })
    .some((other) => folded(other.refno) === folded(refno))
    ? 'Another employee already has this reference number.'
    : undefined
}

/** Returns a message if the email is missing, or if another user of the same entity has it. */
function addressFault(fields: Record<string, unknown>, records: Rows, row?: Row): string | undefined {
  // An update that does not send an email has nothing to check. A new user without an email has no
  // `row`, so it continues and is rejected below.
  if (row && fields.email === undefined) return undefined
  // Submitted fields win over stored ones. An update that only sends an email is thus still
  // compared within the entities that the user already has, and for a new user the submitted
  // fields are all there is.
  const { email, entity, entity_id } = { ...row, ...fields }
  // Reached by an update only if it sends an email, so this stops someone from blanking an
  // existing address.
  if (!folded(email)) return 'Enter an email.'
  // A user's entities are spread over a list, `entity`, and a single value, `entity_id`, so both
  // are combined. Sharing one is enough for a clash: a user of entities 1 and 2 conflicts with a
  // user of 2 and 3, but not with a user of 3 only.
  const places = toIds([entity, entity_id])
  // All users are searched, because a filter on `entity_id` would miss those who share an entity
  // only through their `entity` list. The user's own row is skipped, so saving an unchanged email
  // passes. For a new user `row?.id` is undefined and no stored user is skipped.
  const taken = records
    .all('users')
    .some(
      (user) =>
        user.id !== row?.id &&
        folded(user.email) === folded(email) &&
        toIds([user.entity, user.entity_id]).some((place) => places.includes(place)),
    )
  return taken ? 'Another user already has this email.' : undefined
}

/**
 * An entry in `names` is either a reference field, a path that follows references, such as
 * `emp_id.emp_full_name`, or a function of the row and the records. Paths rely on names declared
 * by the other table, so renaming `emp_full_name` here also breaks `employee_record` and the
 * tables for KPIs and appraisals. The `same` entries offer a reference such as `branch_id` under
 * the shorter name `branch`, which `lists` and `record` can then use.
 */
export const people = {
  employee: table(
    `
    name last_name empno refno email mobile[] gender blood_group dob doj ef qualification
    safety_shoe_size residential_area emergency_contact personal_mobile has_two_weeler week_off
    profile_pic[] social_media_list[] country state city street1 street2 address latitude longitude
    auto_position primary_work_location branch_id>branch department_id>department
    subdepartment_id>subdepartment designation_id>designation category_id>category region[]>region
    channel[]>channel sub_channels[]>sub_channels store_master[] team_id[]>team area_id[]>area_mstr
    location[]>location_mstr route_id[]>route_mstr secondary_branch[]>branch
    secondary_route[]>route_mstr reporting_to>employee effectivefrom appraisers appraiser1>employee
    appraiser2>employee appraiser3>employee reviewer>employee statutory_info[] documents[] experience[]
    investment_declaration[] bank_details[] increment_details[] tbd tbd_date reportees_list[]
    appraiser_1_tbd_list[] appraiser_2_tbd_list[] appraiser_3_tbd_list[] reviewer_tbd_list[]
    tbd_position tbd_id>employee higher_position is_user brellis_flg upload_flag emp_up_id resignation_date entity_id
  `,
    {
      screen: 'SCN_EMPLOYEE',
      title: 'emp_full_name',
      earner: 'id',
      earned: words('refno reporting_to appraiser1 appraiser2 appraiser3 reviewer increment_details'),
      fault: identityFault,
      same: {
        branch: 'branch_id',
        department: 'department_id',
        subdepartment: 'subdepartment_id',
        designation: 'designation_id',
        category: 'category_id',
      },
      names: {
        emp_full_name: fullName,
        // Uses the same function as `emp_full_name`, so both show the name alike. For number E7
        // the result is "E7 - " followed by the full name.
        emp_full_upload_name: (row) => `${row.empno} - ${fullName(row)}`,
        // `mobile` can be a list of entries with a `number`, or a plain value. The first entry of
        // a list counts, so [{ number: '98' }, { number: '99' }] gives '98'. An empty list or a
        // missing value gives null rather than undefined.
        mobile_no: ({ mobile }) =>
          (Array.isArray(mobile) ? (mobile[0] as Row | undefined)?.number : mobile) ?? null,
        // The number of active reportees. The client only inactivates employees without any.
        parentEmployee: ({ id }, records) =>
          records.holding('employee', 'reporting_to', id).filter(({ active }) => active !== false).length,
        designation_name: 'designation_id',
        department_name: 'department_id',
        subdepartment_name: 'subdepartment_id',
        branch_name: 'branch_id',
        appraiser1_name: 'appraiser1',
        appraiser2_name: 'appraiser2',
        reviewer_name: 'reviewer',
      },
      lists: `empno name last_name email reporting_to designation designation_name department_name subdepartment_name
        branch_name appraiser1_name appraiser2_name reviewer_name emp_full_upload_name emp_no mobile_no
        effectivefrom tbd_position tbd_id profile_pic`,
      by: 'active entity_id tbd',
      record: `name last_name empno refno email mobile gender blood_group dob doj ef qualification
        safety_shoe_size residential_area emergency_contact personal_mobile has_two_weeler week_off
        profile_pic social_media_list country state city street1 street2 address latitude longitude
        auto_position primary_work_location region channel sub_channels store_master team_id area_id location
        route_id secondary_branch secondary_route reporting_to effectivefrom appraisers appraiser1 appraiser2
        appraiser3 reviewer statutory_info documents experience investment_declaration bank_details
        increment_details tbd tbd_position tbd_id is_user higher_position branch department subdepartment
        designation category designation_name department_name branch_name`,
    },
  ),
  employee_histories: table('employee_id>employee effectivefrom effectiveto reporting_from *', {
    screen: 'SCN_EMPLOYEE',
    body: 'employee_history',
    owner: 'employee_id',
  }),
  employee_record: table(
    `
    emp_id>employee emp_name branch_id>branch area_id[]>area_mstr location[]>location_mstr
    route_id[]>route_mstr reporting_to>employee effective_from effective_to entity_id
  `,
    {
      screen: 'SCN_EMPLOYEE',
      owner: 'emp_id',
      names: {
        area: namesIn('area_mstr', 'area_id', 'name'),
        alloted_area: namesIn('location_mstr', 'location', 'location'),
        employee_name: 'emp_id.emp_full_name',
        empno: 'emp_id.empno',
        reporting: 'reporting_to',
        routeno: namesIn('route_mstr', 'route_id', 'routeno'),
      },
      lists: 'area routeno alloted_area employee_name empno effective_from effective_to reporting',
    },
  ),
  employee_setting: table(
    `
    right emergency_contact_no address_line to_be_desided birth_date date_of_joining gender_flag gender
    blood_group channel_division sub_channel_division category_product to_be_replaced_for effective_from
    documents experience investment_declaration bank_details increment_details area_master
    location_master route_master team_master has_two_wheeler personal_contact_no residential_area
    qualification reprimanded_from_to safety_shoe_size week_off
  `,
    { screen: 'SCN_EMPLOYEE_FIELD_RIGHTS' },
  ),
  users: table(
    `
    name email password profile_picture roles[]>roles branch_id>branch department_id>department
    subdepartment_id>subdepartment designation_id>designation reporting_to_id>users emp_ref_no
    entity[]>entities secondary_branch[]>branch secondary_route[]>route_mstr activation_date
    in_activation_date product_ids[]>product entity_id
  `,
    {
      screen: 'SCN_USERS SCN_EMPLOYEE',
      body: 'user user_update',
      fault: addressFault,
      names: {
        designation_name: 'designation_id',
        department_name: 'department_id',
        branch_name: 'branch_id',
        roles_list: namesIn('roles', 'roles', 'name'),
        // Counts the users who report to this one, as `parentEmployee` does for employees. Only an
        // explicit false counts as inactive, so rows in which `active` was never set are included:
        // of three reports, one of them with `active` false, the result is 2.
        parentUser: ({ id }, records) =>
          records.holding('users', 'reporting_to_id', id).filter(({ active }) => active !== false).length,
      },
      lists: `name email reporting_to_id emp_ref_no branch_id designation_name department_name branch_name roles_list
        parentUser`,
      record: 'name email roles branch_id department_id subdepartment_id designation_id entity',
    },
  ),
  users_histories: table('users_id>users logged_user_id>users'),
  user_products: table('users_id>users product_id>product effective_from effective_to entity[]>entities', {
    screen: 'SCN_USERS SCN_EMPLOYEE',
    owner: 'users_id',
    names: { product_code: 'product_id.code' },
  }),
}

/*
 * Declares the reference tables that other records point to, such as places, departments, units
 * and roles. Each call to `table` takes a string of fields and a set of options; in the fields,
 * `>` names the table that an id refers to and `[]` marks a list of values. The options name the
 * screen that governs the table, the extra names shown for its references and the fields included
 * in lists and single records. Only `roles` adds code of its own, which checks changes to a role
 * before they are accepted.
 */
import { table } from '../engine/schema'
import { folded } from '../engine/values'

/**
 * The keys are the table names used elsewhere: `branch_id>branch` and the entries of `rules` refer
 * to them as plain strings. Renaming a key therefore means changing those strings too. `holiday`
 * and `weekoff` have neither a screen nor a rule, so everyone can read them but only
 * administrators can write them.
 */
export const masters = {
  branch: table('name location code contact_no email address latitude longitude geo_fencing_flag', {
    screen: 'SCN_BRANCH',
    also: 'branch_mstr',
    lists: 'name location email',
    record: 'name location code contact_no email',
  }),
  department: table('name branch_id>branch sales base_rating_id>performance_rating', {
    screen: 'SCN_DEPARTMENT',
    names: { branch: 'branch_id' },
    lists: 'name branch sales',
    record: 'name branch_id',
  }),
  subdepartment: table('name department_id>department', {
    screen: 'SCN_SUB_DEPARTMENT',
    names: { department_name: 'department_id' },
    lists: 'name department_name',
  }),
  designation: table('name sales', { screen: 'SCN_DESIGNATION', also: 'designation_mstr', record: 'name' }),
  region: table('name', { screen: 'SCN_REGION' }),
  division: table('name', { screen: 'SCN_DIVISION' }),
  subdivision: table('name division_id>division', {
    screen: 'SCN_SUB_DIVISION',
    names: { division_name: 'division_id' },
  }),
  channel: table('name', { screen: 'SCN_CHANNEL' }),
  sub_channels: table('name channel_id>channel', {
    screen: 'SCN_SUB_CHANNEL',
    body: 'sub_channel',
    names: { channel_name: 'channel_id', a: 'channel_id' },
    lists: 'name a',
  }),
  category: table('name subdivision_id>subdivision', { screen: 'SCN_CATEGORY', lists: 'name' }),
  uom: table('name code description', {
    screen: 'SCN_UOM SCRN_UOM',
    lists: 'name',
    record: 'name',
    shared: true,
  }),
  kpi_type: table('name', { screen: 'SCN_KPI_TYPE' }),
  target_type: table('name uom_id[]>uom', {
    screen: 'SCN_TARGET_TYPE',
    names: { uom_list: 'uom_id' },
    lists: 'name uom_list',
  }),
  store: table(
    `
    code name open zone mallhighstreet cat1 cat2 cityclass sqftareacarpet opendate closedate ero
    ero_code zonal_manager zonalmgrcode hod_name hod country state city
  `,
    { screen: 'SCN_STORE', title: 'name' },
  ),
  jewellery: table('name', { screen: 'SCN_JEWELLERY' }),
  segment: table('name', { screen: 'SCN_SEGMENT' }),
  functions: table('name', { screen: 'SCN_FUNCTION', body: 'function' }),
  competencies: table('name', { screen: 'SCN_COMPETENCIES' }),
  skillsgroup: table('name type_of_process', { screen: 'SCN_SKILLS_GROUP', lists: 'name', record: 'name' }),
  skills: table(
    `
    type_of_process designation_id>designation department_id>department skills_group skills_name
  `,
    {
      screen: 'SCN_SKILLS_GROUP',
      title: 'skills_name',
      names: { designation_name: 'designation_id', department_name: 'department_id' },
    },
  ),
  roles: table('name code features[]>features', {
    screen: 'SCN_ROLE',
    // `row` is the stored role and is undefined when a role is added, so the first check only
    // concerns existing roles. It looks at the stored name rather than the new one, so even a
    // change that only sends `features` is rejected for Admin. The second check stops any other
    // role from taking that name.
    fault({ name }, _, row) {
      // Without this role, no one could set rights.
      if (folded(row?.name) === 'admin') return 'The role Admin cannot be changed.'
      // Users who have a role with this name have all rights.
      if (folded(name) === 'admin') return 'There is already a role named Admin.'
      // An undefined name means that the change does not touch it, so saving only the rights of a
      // role passes. A name that is sent but is empty once folded is rejected.
      return name !== undefined && !folded(name) ? 'Name is required' : undefined
    },
    lists: 'name',
    record: 'name code features entity active',
  }),
  modules_role_right: table('role_id>roles modules[] screens[]', { screen: 'SCN_ROLE', owner: 'role_id' }),
  role_assignments: table(
    `
    designation_id>designation department_id>department function_id>functions role_name
    template_id>admin_role_assignments adopt_version
  `,
    {
      screen: 'SCN_ROLE_ASSIGNMENT_FUNCTIONS',
      also: 'employee_role_assignments',
      body: 'role_assignment employee__role__assignments',
      title: 'role_name',
      blank: true,
      names: {
        designation_name: 'designation_id',
        department_name: 'department_id',
        function_name: 'function_id',
      },
    },
  ),
  holiday: table('name from_date to_date branch[]>branch'),
  weekoff: table('branch_id[]>branch day_of_the_week day_shift start_time end_time'),
}

import { group, masters, people, workRules } from '../menu-items'

export const organisationMenu = group('Organisation', [
  people('Employees', '/employee', 'SCN_EMPLOYEE'),
  people('Users', '/users', 'SCN_USERS'),
  masters('Roles', '/role', 'SCN_ROLE'),
  masters('Role assignments', '/role_assignments', 'SCN_ROLE_ASSIGNMENT_FUNCTIONS'),
  group('Structure', [
    masters('Branches', '/branch', 'SCN_BRANCH'),
    masters('Departments', '/department', 'SCN_DEPARTMENT'),
    masters('Sub-departments', '/subdepartment', 'SCN_SUB_DEPARTMENT'),
    masters('Designations', '/designation', 'SCN_DESIGNATION'),
    masters('Regions', '/region', 'SCN_REGION'),
  ]),
  group('Products and channels', [
    masters('Divisions', '/division', 'SCN_DIVISION'),
    masters('Sub-divisions', '/subdivision', 'SCN_SUB_DIVISION'),
    masters('Categories', '/category', 'SCN_CATEGORY'),
    masters('Channels', '/channel', 'SCN_CHANNEL'),
    masters('Sub-channels', '/Subchannel', 'SCN_SUB_CHANNEL'),
    masters('Segments', '/segment', 'SCN_SEGMENT'),
    masters('Stores', '/store', 'SCN_STORE'),
    masters('Units of measure', '/uom', 'SCN_UOM'),
    masters('Jewellery', '/jewellery', 'SCN_JEWELLERY'),
    masters('Sales departments', '/sales_setting_landing', 'SCN_SALES_SETTING'),
  ]),
  group('Functions and skills', [
    masters('Functions', '/function', 'SCN_FUNCTION'),
    masters('Skills groups', '/skillsgroup', 'SCN_SKILLS_GROUP'),
    masters('Competencies', '/competencies', 'SCN_COMPETENCIES'),
  ]),
  group('Rules', [
    masters('Approval levels', '/approval_list', 'SCN_APPROVAL_LIST'),
    workRules('Scenarios', '/scenarios', 'SCN_SCENARIOS'),
    workRules('Escalations', '/esclation', 'SCN_ESCLATION'),
    workRules('Score slabs', '/slab', 'SCN_SLAB'),
    people('Employee fields', '/employee_mstr/field_rights', 'SCN_EMPLOYEE_FIELD_RIGHTS'),
  ]),
])

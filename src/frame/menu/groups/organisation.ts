/*
 * Builds the Organisation menu. Employees, users and roles are linked directly, and subgroups hold
 * the structure, products and channels, skills and rules. The links come from two helpers:
 * `workRules` makes Scenarios, Escalations and Score slabs, and `anyProduct` makes the others.
 */
import { anyProduct, group, workRules } from '../menu-items'

/**
 * Change an address such as `/esclation` or `/sales_setting_landing` only together with its route.
 * The menu filter hides links to missing screens, so an address without a screen makes its entry
 * disappear instead of causing an error.
 */
export const organisationMenu = group('Organisation', [
  anyProduct('Employees', '/employee', 'SCN_EMPLOYEE'),
  anyProduct('Users', '/users', 'SCN_USERS'),
  anyProduct('Roles', '/role', 'SCN_ROLE'),
  anyProduct('Role assignments', '/role_assignments', 'SCN_ROLE_ASSIGNMENT_FUNCTIONS'),
  group('Structure', [
    anyProduct('Branches', '/branch', 'SCN_BRANCH'),
    anyProduct('Departments', '/department', 'SCN_DEPARTMENT'),
    anyProduct('Sub-departments', '/subdepartment', 'SCN_SUB_DEPARTMENT'),
    anyProduct('Designations', '/designation', 'SCN_DESIGNATION'),
    anyProduct('Regions', '/region', 'SCN_REGION'),
  ]),
  group('Products and channels', [
    anyProduct('Divisions', '/division', 'SCN_DIVISION'),
    anyProduct('Sub-divisions', '/subdivision', 'SCN_SUB_DIVISION'),
    anyProduct('Categories', '/category', 'SCN_CATEGORY'),
    anyProduct('Channels', '/channel', 'SCN_CHANNEL'),
    anyProduct('Sub-channels', '/Subchannel', 'SCN_SUB_CHANNEL'),
    anyProduct('Segments', '/segment', 'SCN_SEGMENT'),
    anyProduct('Stores', '/store', 'SCN_STORE'),
    anyProduct('Units of measure', '/uom', 'SCN_UOM'),
    anyProduct('Jewellery', '/jewellery', 'SCN_JEWELLERY'),
    anyProduct('Sales departments', '/sales_setting_landing', 'SCN_SALES_SETTING'),
  ]),
  group('Functions and skills', [
    anyProduct('Functions', '/function', 'SCN_FUNCTION'),
    anyProduct('Skills groups', '/skillsgroup', 'SCN_SKILLS_GROUP'),
    anyProduct('Competencies', '/competencies', 'SCN_COMPETENCIES'),
  ]),
  group('Rules', [
    anyProduct('Approval levels', '/approval_list', 'SCN_APPROVAL_LIST'),
    workRules('Scenarios', '/scenarios', 'SCN_SCENARIOS'),
    workRules('Escalations', '/esclation', 'SCN_ESCLATION'),
    workRules('Score slabs', '/slab', 'SCN_SLAB'),
    anyProduct('Employee fields', '/employee_mstr/field_rights', 'SCN_EMPLOYEE_FIELD_RIGHTS'),
  ]),
])

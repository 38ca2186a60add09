/*
 * Serves master data such as departments, divisions, skills and role assignments, and manages the
 * rights of roles. Most calls come from shared builders that are given a table name and options;
 * the handwritten ones run such a list and then reduce, count or filter its rows. Whatever changes
 * a role's rights ends in storeRights, which keeps one row of rights per role, and the rights
 * calls answer with what rightsOfRoles then reads back.
 */
import type { Call, Calls } from '../../engine/call'
import { present } from '../../engine/present'
import { Refusal } from '../../engine/refusal'
import { checkRight, visibleRow } from '../../engine/scope'
import type { Row } from '../../engine/table'
import { same, toBoolean, toId } from '../../engine/values'
import { bulk } from '../../mechanisms/bulk'
import { change } from '../../mechanisms/change'
import { check } from '../../mechanisms/check'
import { checkChanged } from '../../mechanisms/grants'
import { list } from '../../mechanisms/list'
import { addWithId, plainCall } from '../../mechanisms/plain'
import { addRow } from '../../mechanisms/write'
import { isAdministrator, masterRights, RIGHTS, rightsOfRoles } from '../../session/rights'
import { findTable } from '../../tables'

const roles = findTable('roles')
/**
 * Built once, then run by a call below like a plain function, so that call gets the same filters
 * and the same presented rows as any other list.
 */
const skillsByType = list('skills', { where: { active: true }, by: 'type_of_process entity_id' })

/**
 * The position of id and entity_id differs between the checks: validate_channel_edit has id first,
 * validate_competencies_edit has it last. Values are told apart by the names in the path, so keep
 * each order as it is.
 */
export const masterCalls: Calls = {
  'POST bulk_upload': bulk('branch'),
  'POST design_bulk_upload': bulk('designation'),

  'GET get_sales_department': list('department', {
    where: { sales: true, active: true },
    by: 'entity_id',
    answers: 'name',
  }),
  'PUT department/:id/addsalesman': change('department', {
    set: { sales: true },
    needs: ['SCN_SALES_SETTING', 'add_screen'],
  }),
  'PUT department/:id/removesalesman': change('department', {
    set: { sales: false },
    needs: ['SCN_SALES_SETTING', 'delete_screen'],
  }),

  'GET validate_branch/:name/:entity_id': check('branch'),
  'GET validate_category/:name/:entity_id': check('category'),
  'GET validate_channel/:name/:entity_id': check('channel'),
  'GET validate_channel_edit/:name/:id/:entity_id': check('channel'),
  'GET validate_competencies/:name/:entity_id': check('competencies'),
  'GET validate_competencies_edit/:name/:entity_id/:id': check('competencies'),
  'GET validate_department/:name/:entity_id': check('department'),
  'GET validate_designation/:name/:entity_id': check('designation'),
  'GET validate_division/:name/:entity_id': check('division'),
  'GET validate_division/:name/:id/:entity_id': check('division'),
  'GET validate_function/:name/:entity_id': check('functions'),
  'GET validate_function_edit/:name/:entity_id/:id': check('functions'),
  'GET validate_kpi_type/:name/:entity_id': check('kpi_type'),
  'GET validate_kpi_type_edit/:name/:id/:entity_id': check('kpi_type'),
  'GET validate_region/:name/:entity_id': check('region'),
  'GET validate_region/:name/:id/:entity_id': check('region'),
  'GET validate_segment/:name/:id/:entity_id': check('segment'),
  'GET validate_skills_group/:name/:entity_id': check('skillsgroup'),
  'GET validate_skills_group_edit/:name/:entity_id/:id': check('skillsgroup'),
  'GET validate_sub_channels/:name/:entity_id': check('sub_channels'),
  'GET validate_uom': check('uom'),
  'GET validate_uom_edit': check('uom'),

  'POST department': addWithId('department'),
  'POST department_upload': bulk('department'),
  // Without an entity, the request means the divisions of items.
  'GET division': (call) => {
    // The parameter entity counts only when entity_id gives null or undefined. A request with
    // entity=1 alone reads division; one with neither reads spare_group_master.
    const organisation = call.query.one('entity_id') ?? call.query.one('entity')
    return plainCall(call, findTable(organisation ? 'division' : 'spare_group_master'))
  },

  'GET designation_based_copy_from_skills': list('skills', {
    by: 'active type_of_process multidesignation=designation_id department_id entity_id',
    answers: 'skills_group skills_name',
  }),
  'GET designation_based_copy_from_role_assignments': list('role_assignments', {
    by: 'active multidesignation=designation_id department_id entity_id',
    answers: 'function_id role_name',
  }),
  'GET distinct_designation_from_skills': (call) => {
    const { data } = skillsByType(call) as { data: Row[] }
    const named = data.map(({ designation_id, designation_name }) => ({
      id: designation_id,
      name: designation_name,
    }))
    // The key is text, so rows whose designation_id is null share the key "null" and come out as
    // one entry.
    return { data: firstOfEach(named, ({ id }) => String(id)) }
  },
  'GET distinct_designation_from_role_assignments': (call) => {
    const { data } = list('role_assignments', { where: { active: true } })(call) as { data: Row[] }
    // The space keeps pairs apart: designation 1 in department 12 and designation 11 in department
    // 2 would otherwise both read "112". The same key serves for the count, so three active
    // assignments of one designation in one department give one row with roles_count 3.
    const place = ({ designation_id, department_id }: Row) => `${designation_id} ${department_id}`
    return {
      data: firstOfEach(data, place).map((row) => ({
        id: row.designation_id,
        name: row.designation_name,
        designation: row.designation_name,
        department_id: row.department_id,
        department_name: row.department_name,
        roles_count: data.filter((other) => place(other) === place(row)).length,
      })),
    }
  },

  // Returns the roles of an employee's designation, for the employee's department or for all.
  'GET employee_role_assignments_logged_emp_id': (call) => {
    // When no employee is found, the comparison below is with undefined, so no assignment that has
    // a designation matches.
    const employee = call.records.get('employee', call.query.one('logged_emp_id'))
    const { data } = list('role_assignments', { where: { active: true } })(call) as { data: Row[] }
    return {
      data: data.filter(
        ({ designation_id, department_id }) =>
          employee?.designation_id === designation_id &&
          (!department_id || employee?.department_id === department_id),
      ),
    }
  },

  'POST roles': (call) => {
    // The role has to be stored first, because its rights are kept in a separate row that refers
    // to its id.
    const role = addRow(call, roles, call.body)
    grantMasterRights(call, role.id)
    return { data: present(call.records, roles, role) }
  },
  'GET modules_role_right/:role_id': (call) => {
    const role = visibleRow(call, roles, call.path.role_id)
    return { data: rightsOfRoles(call.records, [role.id]) }
  },
  'PUT modules_role_right/:role_id': (call) => {
    const role = visibleRow(call, roles, call.path.role_id)
    checkRight(call, roles, 'edit_screen')
    // Accepts the rights either inside a modules_role_right wrapper or directly as the body.
    const sent = (call.body.modules_role_right ?? call.body) as { modules?: Row[]; screens?: Row[] }
    // Both lists are required because storeRights writes both together; a request with one of them
    // cannot stand for a partial change.
    if (!Array.isArray(sent.modules) || !Array.isArray(sent.screens)) {
      throw new Refusal(422, 'The modules or the screens are missing.')
    }
    // Builds each entry anew from its id and the known flags, so other fields that the client
    // sends along, such as names, are not stored.
    storeRights(call, role.id, {
      modules: sent.modules.map(({ id, active }) => ({ id: toId(id), active: toBoolean(active) })),
      screens: sent.screens.map((screen) => ({
        id: toId(screen.id),
        ...Object.fromEntries(RIGHTS.map((right) => [right, toBoolean(screen[right])])),
      })),
    })
    return { data: rightsOfRoles(call.records, [role.id]) }
  },
  'POST modules_role_right/copy_master': (call) => {
    // Here the role comes from the query, unlike in the two calls above, which take it from the
    // path.
    const role = visibleRow(call, roles, call.query.one('role_id'))
    checkRight(call, roles, 'edit_screen')
    grantMasterRights(call, role.id)
    return { data: rightsOfRoles(call.records, [role.id]) }
  },
}

/**
 * Returns the first row for each key. A Map keeps the last value set for a key, hence the reversal
 * before it; the second reversal restores the direction. The entries stand in the order in which
 * their keys last occur: rows a1, b, a2 with keys a, b, a become b, a1.
 */
const firstOfEach = <T>(rows: T[], key: (row: T) => string): T[] =>
  [...new Map([...rows].reverse().map((row) => [key(row), row])).values()].reverse()

/**
 * Gives a role the rights that masterRights derives. The test passed to it depends on the caller:
 * for an administrator every screen is open, for others just those they may land on.
 */
const grantMasterRights = (call: Call, role: number) => {
  const { user, records } = call
  const isOpen = (screen: string) => user.administrator || user.may(screen, 'landing')
  storeRights(call, role, masterRights(records, isOpen))
}

/**
 * Replaces the modules and screens of a role, whether or not it has a row of rights yet. The steps
 * depend on their order: refuse, read the old screens, write, then compare.
 */
function storeRights(call: Call, role_id: number, rights: { modules: unknown[]; screens: unknown[] }) {
  const { records, user } = call
  // Stands before the write, so a refused call leaves the stored rights as they were.
  if (!user.administrator && isAdministrator(records, role_id))
    throw new Refusal(403, 'Only administrators can change this.')
  // A function, because the screens are read twice, before and after the write.
  const screens = () => rightsOfRoles(records, [role_id]).screens
  const before = screens()
  // Looks for the role's row first, since inserting without looking would give the role a second
  // one.
  const stored = records.all('modules_role_right').find((row) => same(row.role_id, role_id))
  if (stored) records.update('modules_role_right', stored.id, rights)
  else records.insert('modules_role_right', { role_id, entity_id: null, ...rights })
  // Needs the screens from both sides of the write. Had before been read later, the two would be
  // equal and no change would show.
  checkChanged(call, before, screens())
}

/*
 * Answers the calls that read checklists with their tasks, subtasks and visits, and those that
 * replace visits or return a template. Plain reads and changes are built from shared mechanisms,
 * while the rest is worked out here. The overview of checklists and the date of the oldest one
 * both start from `concerning`, which settles whose checklists count, so the two agree on scope.
 * Whether a person or department belongs to a checklist is judged over the checklist and all its
 * parts together.
 */
import type { Call, Calls } from '../../engine/call'
import { chosen } from '../../engine/filters'
import { usersBelow } from '../../engine/people'
import { presenter } from '../../engine/present'
import { visibleRow, visibleRows } from '../../engine/scope'
import type { Row } from '../../engine/table'
import { same, toIds } from '../../engine/values'
import { bulk } from '../../mechanisms/bulk'
import { change } from '../../mechanisms/change'
import { check } from '../../mechanisms/check'
import { list } from '../../mechanisms/list'
import { findTable } from '../../tables'

const checklists = findTable('chcklistmasters')

/** Checklists with their tasks, subtasks and visits. */
export const checklistCalls: Calls = {
  'GET validate_checklist_name': check('chcklistmasters'),
  'GET chcklistmasters/:id/view': list('chcklistmasters', { by: '' }),
  'GET chcklistmasters/:industry/:templatename/filter': list('chcklistmasters', { by: 'active' }),
  'GET chcklistmasters_with_user_id': (call) => {
    const { query } = call
    // Days are compared as text, so the defaults leave the range open: an empty text sorts before
    // every day, and "9999" after days such as "2026-03-04".
    const [from = '', to = '9999'] = ['start_date_val', 'end_date_val'].map((key) => query.one(key))
    // Only the first type counts. No type, like an empty list of departments or assignees, leaves
    // its condition out below.
    const [type] = chosen('temp_id', query.list('temp_id'))
    const departments = toIds(chosen('dept_ids', query.list('dept_ids')))
    const assignees = toIds(chosen('assignee_ids', query.list('assignee_ids')))
    const rows = concerning(call).filter((checklist) => {
      const parts = partsOf(call, checklist)
      return (
        from <= dayOf(checklist) &&
        dayOf(checklist) <= to &&
        (!type || checklist.templatename === type) &&
        (departments.length === 0 || anyHolds(parts, ['department_list'], departments)) &&
        (assignees.length === 0 || anyHolds(parts, HOLDERS, assignees))
      )
    })
    return { data: rows.map(presenter(call.records, checklists)) }
  },
  // Returns the day on which the oldest of these checklists was created.
  'GET getMinDate/ForChecklist/landing': (call) => ({
    minDate: concerning(call).map(dayOf).sort().slice(0, 1),
  }),

  'GET chcklist_tasks': list('chcklist_tasks', { by: '', answers: 'name' }),
  'GET chcklist_subtasks': list('chcklist_subtasks', { by: '', answers: 'name' }),
  'GET chcklist_tasks/:checklist_id/tasks': list('chcklist_tasks', { by: 'active' }),
  'GET chcklist_subtasks/:checklist_tasks_id/subtasks': list('chcklist_subtasks', { by: 'active' }),

  'PUT chcklist_tasks_visit/:id': change('chcklist_tasks', {}),
  'PUT chcklist_sub_tasks_visit/:id': change('chcklist_subtasks', {}),
  'GET get_chck_visit_ref_data/:checklist_id/:task_id': (call) => {
    // Both ids come from the path as text, hence `same` instead of a strict comparison.
    const rows = visibleRows(call, findTable('chckvisitFrequency')).filter(
      ({ checklist_id, task_id }) =>
        same(checklist_id, call.path.checklist_id) && same(task_id, call.path.task_id),
    )
    // Groups appear in the order in which their frequency first occurs. The rows (2, 4), (3,
    // empty) and (2, 6) give 2 with [4, 6] and 3 with an empty list, since an empty visit number
    // adds nothing.
    return {
      data: [...new Set(rows.map(({ frequency }) => frequency))].map((frequency) => ({
        frequency,
        visit_no: rows.filter((row) => row.frequency === frequency).flatMap(({ visit_no }) => visit_no || []),
      })),
    }
  },
  'DELETE deleteChecklistData/:task_id': change('chckvisitFrequency', { remove: true }),
  'POST multipleInsert/chckvisitFrequency': bulk('chckvisitFrequency'),

  'GET getSlab/bychecklist': list('slab', {
    where: { active: true },
    by: 'checklist_id=checklist_ids entity_id',
  }),

  'GET adopt/:template_id/adopt': (call) => ({ data: [templateOf(call)] }),
}

/** Returns a template with its tasks and their subtasks. */
function templateOf(call: Call) {
  const { records } = call
  const template = visibleRow(call, findTable('checklist_template'), call.path.template_id)
  const nameOf = (table: string, id: unknown) => records.get(table, id)?.name ?? null
  // Serves both levels: `owner` names the column that points to the parent, and inactive parts are
  // left out.
  const parts = (table: string, owner: string, id: number) =>
    records.where(table, { [owner]: id, active: true })
  return {
    name: template.name,
    description: template.description,
    frequency: template.frequency ?? null,
    template: template.template,
    industry: nameOf('industry', template.industry_id),
    process: nameOf('process', template.process_id),
    task_template: parts('task_template', 'checklist_template_id', template.id).map(
      ({ id, name, description }) => ({
        id,
        name,
        description,
        subtask_template: parts('subtask_template', 'task_template_id', id).map((subtask) => ({
          name: subtask.name,
          description: subtask.description,
          task_id: id,
        })),
      }),
    ),
  }
}

/** Fields with the people of a checklist, task or subtask. */
const HOLDERS = ['users_id', 'assignees', 'assignes', 'transfer']

/**
 * Returns the checklists that the people asked for have created or work on. Of these people, only the
 * signed-in user and everyone below them count.
 */
function concerning(call: Call): Row[] {
  // If none of the people asked for is in the user's line, `people` is empty and no checklist
  // passes. A checklist without an entity passes for any entity. The active flag is compared as
  // text, so a request without it finds nothing.
  const { query } = call
  const line = usersBelow(call)
  const people = toIds(query.list('users_id')).filter((id) => line.has(id))
  const entity = query.one('entity_id')
  return visibleRows(call, checklists).filter(
    (checklist) =>
      String(checklist.active) === query.one('active') &&
      (!entity || !checklist.entity_id || String(checklist.entity_id) === entity) &&
      (people.includes(Number(checklist.created_by)) || anyHolds(partsOf(call, checklist), HOLDERS, people)),
  )
}

/** Returns a checklist together with its tasks and subtasks. */
function partsOf({ records }: Call, checklist: Row): Row[] {
  // Subtasks are reached through their tasks, as they hold no link to the checklist that is used
  // here.
  const tasks = records.holding('chcklist_tasks', 'checklist_id', checklist.id)
  const subtasks = tasks.flatMap(({ id }) => records.holding('chcklist_subtasks', 'checklist_tasks_id', id))
  return [checklist, ...tasks, ...subtasks]
}

/**
 * One shared id in one field of one row is enough. An empty `ids` never matches, so callers that
 * mean "no restriction" must test for that themselves.
 */
const anyHolds = (rows: Row[], fields: string[], ids: number[]) =>
  rows.some((row) => fields.some((field) => toIds(row[field]).some((id) => ids.includes(id))))

/**
 * The first ten characters are the day, as in "2026-03-04" from "2026-03-04 09:00:00", and sort by
 * time even as text.
 */
const dayOf = ({ inserted_at }: Row) => String(inserted_at).slice(0, 10)

/*
 * Lists and saves templates, and keeps a tenant's checklist in step with the template it was
 * adopted from. The checklist stores the highest template task it has taken over, and each of its
 * tasks the highest subtask. Two calls offer active parts with ids above these marks, and two
 * others move the marks. Reading alone moves nothing, so parts stay on offer until the client
 * reports them as recorded.
 */
import type { Call, Calls, Handler } from '../../engine/call'
import { chosen } from '../../engine/filters'
import { presenter } from '../../engine/present'
import { Refusal } from '../../engine/refusal'
import { visibleRow } from '../../engine/scope'
import type { Row } from '../../engine/table'
import { isRecord, same, toBoolean, toId, toIds, words } from '../../engine/values'
import { list } from '../../mechanisms/list'
import { plainCall } from '../../mechanisms/plain'
import { findTable } from '../../tables'

const templates = findTable('checklist_template')
/**
 * Only an explicit false counts as inactive; a row without the field is active.
 */
const isActive = ({ active }: Row) => active !== false

/** Filters templates by the ids asked for, which can be in any of these fields. */
const tagged =
  (key: string, fields: string[]) =>
  ({ query }: Call) => {
    // The ids are worked out once per request, then compared with each row. No ids let every row
    // pass. Otherwise one shared id is enough: with 2 and 6 asked for, a row whose `industry_id`
    // is 6 passes.
    const asked = toIds(chosen(key, query.list(key)))
    return (row: Row) =>
      asked.length === 0 || fields.some((field) => toIds(row[field]).some((id) => asked.includes(id)))
  }

/**
 * Added to the answer of all three template lists. The odd spelling of the first name is the one
 * used for the stored field, also in the filter below, so it cannot be corrected here alone.
 */
const PRICED = 'industry_id_mutiple kpi_process_id image_id currency_type amount approval inserted_at'

/**
 * Builds the list once, when the calls are defined. The functions made by `tagged` receive the
 * call, so they still read the query of each request.
 */
const templateList = (by: string, answers: string): Handler => {
  const read = list('checklist_template', {
    by: `active product_code ${by}`,
    answers: `${answers} ${PRICED}`,
    when: [
      tagged('ind', ['industry_id_mutiple', 'industry_id', 'kpi_industry']),
      tagged('processs', ['kpi_process_id', 'process_id']),
    ],
  })
  return (call) => {
    call.query.passOver('domain', 'temp')
    return read(call)
  }
}

/** Throws if anyone but an administrator approves a template. */
function checkApproval({ user, body }: Call, stored?: Row) {
  const sent = isRecord(body.checklist_template) ? body.checklist_template : {}
  // A refusal needs all three conditions. Someone who is not an administrator can thus save a
  // template that is already approved with the flag still set, but cannot turn it from false to
  // true. A new template has no stored row, so it counts as not approved.
  if (toBoolean(sent.approval) && !user.administrator && !toBoolean(stored?.approval))
    throw new Refusal(403, 'Only administrators can approve templates.')
}

/**
 * Tasks, subtasks and the separate list of subtasks all use these names, so a field added here
 * appears in each of them.
 */
const PART = `
  name description active frequency occurance start_time end_time start_date end_date day_of_the_week
  day_of_the_month form_name form_data sla_response sla_response_timespan sla_response_time dependent_on
`
/**
 * Nests the subtasks of each task under `subtask_template`, with an empty list for a task that has
 * none. Callers choose the tasks beforehand; subtasks are not filtered here. The presenters are
 * made once and used for all rows.
 */
const partsOf = (call: Call, tasks: readonly Row[]) => {
  const task = presenter(call.records, findTable('task_template'), words(PART))
  const subtask = presenter(call.records, findTable('subtask_template'), words(PART))
  return tasks.map((row) => ({
    ...task(row),
    subtask_template: call.records.holding('subtask_template', 'task_template_id', row.id).map(subtask),
  }))
}

/** Returns the tenant's checklist that the request names. */
const adopted = (call: Call) =>
  visibleRow(call, findTable('chcklistmasters'), call.query.one('mstr_checklist_id'))

export const libraryCalls: Calls = {
  'GET checklist_template_all/withoutdomain': templateList(
    'temp=template image=image_id',
    'name description template version industry_id process_id industry task_template',
  ),
  'GET checklist_template_all/withoutdomainKpi': templateList(
    'roles=kpi_role_id',
    'kpi_name kpi_description kpi_measures kpi_type kpi_industry kpi_role_id',
  ),
  'GET checklist_template_all/template_tkt': templateList(
    'service=service_category',
    'name description service_category sl_response sl_response_timespan sl_resolution sl_resolution_timespan assign_type',
  ),
  'POST checklist_template': (call) => {
    checkApproval(call)
    return plainCall(call, templates)
  },
  'PUT checklist_template/:id': (call) => {
    // The stored row is read before the change, because the check compares the approval sent with
    // the one already given.
    checkApproval(call, visibleRow(call, templates, call.path.id))
    return plainCall(call, templates, call.path.id)
  },
  'GET task_template/:checklist_template_id/tasks': (call) => {
    const { query, records, path } = call
    // The row itself is not used; the call is made for its check that the user can see this
    // template.
    visibleRow(call, templates, path.checklist_template_id)
    // Without `active` in the query, the answer holds active and inactive tasks alike.
    const active = query.one('active')
    return {
      data: partsOf(
        call,
        records
          .holding('task_template', 'checklist_template_id', path.checklist_template_id)
          .filter((row) => active === undefined || isActive(row) === toBoolean(active)),
      ),
    }
  },
  'GET subtask_template/:task_template_id/subtasks': list('subtask_template', {
    by: 'active',
    answers: PART,
  }),

  // Tenants can mark a meeting template as adopted. Any other change needs the usual rights.
  'PUT minutes/:id': (call) => {
    const sent = isRecord(call.body.minute) ? call.body.minute : {}
    // The joined keys equal 'adoptflag' only if it is the sole field: adding a name gives
    // 'adoptflag,name', which takes the usual way. So does any value but the boolean true, which
    // means the mark cannot be removed by this shortcut.
    const isMark = Object.keys(sent).join() === 'adoptflag' && sent.adoptflag === true
    if (!isMark) return plainCall(call, findTable('minutes'), call.path.id)
    const { id } = visibleRow(call, findTable('minutes'), call.path.id)
    return { data: { id: call.records.update('minutes', id, { adoptflag: true }).id } }
  },

  'GET chcklistadopt': (call) => {
    const { data } = list('chcklistmasters', {
      where: { active: true },
      only: ({ template_id }) => Boolean(template_id),
      by: 'entity_id',
      answers: 'template_id adopted_date adopted_version',
    })(call) as { data: Row[] }
    // The rows go under `template_id` instead of `data`, and each repeats its own id as the id of
    // the adopted checklist.
    return { template_id: data.map((row) => ({ ...row, adopted_mstr_checklist_id: row.id })) }
  },
  'GET getAdopt/service': list('service', {
    where: { active: true },
    only: ({ master_template_id }) => Boolean(master_template_id),
    by: 'entity=entity_id',
    answers: 'master_template_id adopt_date',
  }),
  // The client shows one industry per checklist, preferably one of the tenant's own.
  'POST chcklistmasters': (call) => {
    const { records, user, withProposals } = call
    // The real service may not know the entity of a checklist that is sent without one.
    const sent = withProposals ? call : { ...call, records: records.forEntity(undefined) }
    const answer = plainCall(sent, findTable('chcklistmasters')) as { data: Row | Row[] }
    const own = toIds(records.get('clients', user.client)?.industry)
    // The answer holds one row or several; flattening gives the loop a list in both cases.
    for (const { id } of [answer.data].flat()) {
      const { industry, industry_id_mutiple } = records.need('chcklistmasters', id)
      const named = toIds(industry_id_mutiple)
      // With own industries [2] and named ones [6, 2] this picks 2; if none is the tenant's own,
      // it picks 6. With none named it is undefined, and the checklist stays as it is, as does one
      // that already has an industry.
      const chosen = named.find((one) => own.includes(one)) ?? named[0]
      if (!industry && chosen)
        records.update('chcklistmasters', id, { industry: records.get('industry', chosen)?.name })
    }
    return answer
  },
  'GET adopted_mstr_with_maxid_task_lvl': (call) => {
    // A checklist without a mark gives NaN here, which becomes 0, so all active tasks count as
    // new. With a mark of 12, tasks from id 13 on are offered.
    const last = Number(adopted(call).max_task_id) || 0
    const newer = call.records
      .holding('task_template', 'checklist_template_id', call.query.one('temp_checklist_id'))
      .filter((task) => task.id > last && isActive(task))
    return { data: partsOf(call, newer) }
  },
  'GET adopted_mstr_with_maxid_sub_task_lvl': (call) => {
    call.query.passOver('temp_checklist_id')
    const subtask = presenter(call.records, findTable('subtask_template'), words(PART))
    // Goes through the tenant's own tasks and leaves out those that did not come from a template.
    // Each has its own mark, so subtasks are compared task by task. The `id` returned is that of
    // the tenant's task, which the call that records subtasks expects as `task_id`.
    const data = call.records
      .holding('chcklist_tasks', 'checklist_id', adopted(call).id)
      .filter((task) => isActive(task) && task.task_template_id)
      .map(({ id, max_subtask_id, task_template_id }) => {
        const newer = call.records
          .holding('subtask_template', 'task_template_id', task_template_id)
          .filter((row) => row.id > (Number(max_subtask_id) || 0) && isActive(row))
        return { id, vr_subtask_template: newer.map(subtask) }
      })
    // Tasks with nothing new are dropped, so an empty list means that no subtasks are left to
    // adopt.
    return { data: data.filter(({ vr_subtask_template }) => vr_subtask_template.length) }
  },
  'GET update_with_mastr_task_lvl_maxid': (call) => {
    recordVersion(call, { max_task_id: toId(call.query.one('max_task_id')) })
    return { data: null }
  },
  'GET update_with_mastr_sub_task_lvl_maxid': (call) => {
    const { query, records } = call
    const task = toId(query.one('task_id'))
    const max_subtask_id = toId(query.one('max_subtask_id'))
    // Must come first, as it checks that the user can see the checklist and has the right to
    // change it.
    recordVersion(call)
    // The task's id comes from the request, so it has to belong to the checklist just checked. If
    // it does not, the version stays recorded, the task is left alone, and the answer is the same.
    if (task && same(records.need('chcklist_tasks', task).checklist_id, query.one('mstr_checklist_id')))
      records.update('chcklist_tasks', task, { max_subtask_id })
    return { data: null }
  },
}

/** Records up to which version a tenant's checklist has adopted its template. */
function recordVersion(call: Call, fields: Record<string, unknown> = {}) {
  const { id } = adopted(call)
  if (!call.user.may('SCN_CHCK_MY_CHECKLIST', 'add_screen'))
    throw new Refusal(403, 'You do not have permission to do this.')
  const adopted_version = toId(call.query.one('adopted_version'))
  // Spreading a missing version adds no field, so the stored version is kept and only `fields` are
  // written.
  call.records.update('chcklistmasters', id, { ...fields, ...(adopted_version && { adopted_version }) })
}

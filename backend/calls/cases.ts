/*
 * Lists the cases of a checklist and their tasks, and brings a case's status up to date from its
 * active tasks.
 */
import type { Calls } from '../engine/call'
import { toDay } from '../engine/dates'
import { visibleRow } from '../engine/scope'
import { list } from '../mechanisms/list'
import { findTable } from '../tables'

/** Checklists that run once for each case. */
export const caseCalls: Calls = {
  'GET case_instance/:checklist_id/instance': list('case_instance'),
  'GET casebased_tasks/:case_instance_id/casebse_id': list('casebased_tasks', { by: 'active' }),
  // A case is as far as its tasks.
  'GET updated_by_casebasedtask': (call) => {
    const { records, now, query } = call
    const { id, status } = visibleRow(call, findTable('case_instance'), query.one('casebased_id'))
    const tasks = records.where('casebased_tasks', { case_instance_id: id, active: true })
    const done = tasks.filter((task) => task.status === 'completed').length
    // With 1 of 4 tasks completed the case is in progress; with all 4 it is completed today. No
    // completed task changes nothing, and a completed case keeps its status and date.
    if (done && status !== 'Completed')
      records.update(
        'case_instance',
        id,
        done === tasks.length
          ? { status: 'Completed', completion_date: toDay(now) }
          : { status: 'In Progress' },
      )
    return { data: [] }
  },
}

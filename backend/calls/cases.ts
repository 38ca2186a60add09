import type { Calls } from '../engine/call'
import { list } from '../mechanisms/list'

/** Checklists that run once for each case. */
export const caseCalls: Calls = {
  'GET case_instance/:checklist_id/instance': list('case_instance'),
  'GET casebased_tasks/:case_instance_id/casebse_id': list('casebased_tasks', { by: 'active' }),
}

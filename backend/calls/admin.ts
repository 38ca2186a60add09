import type { Calls } from '../engine/call'
import { check } from '../mechanisms/check'
import { list } from '../mechanisms/list'

export const adminCalls: Calls = {
  'GET clients_domain_exist/:sub_domain/domain': list('clients'),
  'GET validate_common_users/:email': check('common_users'),
  'GET validate_common_users_edit': check('common_users', { field: 'email' }),
  'GET task_template/:checklist_template_id/tasks': list('task_template'),
  'GET subtask_template/:task_template_id/subtasks': list('subtask_template'),
  'GET getAdopt/service': list('service'),
  'GET kpiadopt': list('tbl_kpi_additions'),
}

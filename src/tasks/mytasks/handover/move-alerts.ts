import { readActiveRecords } from '@/frame/requests/record-list'
import { logFailure } from '@/kit/requests/log'
import type { Id } from '@/kit/values/ids'
import { readSetUp } from '@/late-work/escalation/scenario'
import type { NewOccurrence } from '../closing/post-next'
import type { ActiveUser } from '../items/surroundings'
import type { TaskItem } from '../items/task-item'

/**
 * Saves who is alerted if work is late that someone has taken over, and if the previous holder's next date
 * is. If that fails, the hand-over is still valid.
 */
export async function moveAlerts(item: TaskItem, to: Id, next: NewOccurrence | null) {
  const held = {
    users_id: String(to),
    checklist_tasks_id: item.task_id,
    checklist_subtasks_id: item.subtask_id,
    frequency: item.frequency,
    start_date: item.start_date,
    start_time: item.start_time,
    end_time: item.end_time,
  }
  try {
    const [{ escalateNext }, setUp, users] = await Promise.all([
      import('../closing/follow-up'),
      readSetUp('ES001'),
      readActiveRecords<ActiveUser>('users'),
    ])
    await escalateNext(held, item, users, { setUp, onlyAhead: true })
    if (next) await escalateNext(next, item, users, { setUp })
  } catch (error) {
    logFailure('Alerts of a task', error)
  }
}

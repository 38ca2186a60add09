import { addDays, toDay, toMoment } from '../engine/dates'
import type { Records } from '../engine/records'

/** A case that is under way: its papers are there, the test run is due, and the rest waits for it. */
export function seedCases(records: Records) {
  const [checklist] = records.where('chcklistmasters', { templatename: 'case' })
  if (!checklist) return
  const inDays = (days: number) => toDay(addDays(records.now, days))
  const running = records.insert('case_instance', {
    checklist_id: checklist.id,
    checklist_case_id: checklist.id,
    particulars: 'Sunrise Towers, lift 3',
    start_date: inDays(-2),
    start_time: '09:00:00',
    status: 'In Progress',
  })
  const tasks = records.where('chcklist_tasks', { checklist_id: checklist.id })
  for (const [place, task] of tasks.entries()) {
    const subtasks = records.where('chcklist_subtasks', { checklist_tasks_id: task.id })
    // A task with subtasks is done when they are.
    for (const work of subtasks.length ? subtasks : [task]) {
      records.insert('casebased_tasks', {
        case_instance_id: running.id,
        checklist_case_id: checklist.id,
        checklist_tasks_id: task.id,
        checklist_subtasks_id: work === task ? null : work.id,
        assignes: work.assignes,
        expected_date: inDays(place - 1),
        expected_time: '18:00:00',
        status: 'assigned',
        ...(place === 0 && { status: 'completed', completion_date: toMoment(addDays(records.now, -1)) }),
      })
    }
  }
}

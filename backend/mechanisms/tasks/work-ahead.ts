import { addDays, toDay } from '../../engine/dates'
import type { Records } from '../../engine/records'
import type { Row } from '../../engine/table'
import { dueOn, responsible, timesAt, workingDay } from './first-work'

/** How many days ahead plans are followed: at most, and by default. */
const [YEAR, QUARTER] = [366, 92]

/** Returns the work that checklists plan for these people after today, except where they already have it. */
export function workAhead(records: Records, people: ReadonlySet<number>, from = '', to?: string): Row[] {
  const tomorrow = toDay(addDays(records.now, 1))
  const first = new Date(`${from > tomorrow ? from : tomorrow}T00:00:00`)
  const last = to ?? toDay(addDays(records.now, QUARTER))
  const days = Array.from({ length: YEAR }, (_, place) => addDays(first, place)).filter(
    (day) => toDay(day) <= last,
  )

  const ahead: Row[] = []
  const held = new Set(records.all('assigned_tasks').map(keyOf))
  const open = openDays(records)
  for (const task of records.where('chcklist_tasks', { active: true })) {
    if (records.get('chcklistmasters', task.checklist_id)?.active === false) continue
    for (const work of [task, ...records.holding('chcklist_subtasks', 'checklist_tasks_id', task.id)]) {
      if (work.active === false || !work.frequency) continue
      const due = days.filter(dueOn(work))
      const holders = responsible(records, task, work).filter((id) => people.has(id))
      for (const users_id of holders) {
        for (const day of due) {
          const row: Row = {
            id: 0,
            users_id,
            entity_id: task.entity_id,
            checklist_tasks_id: task.id,
            checklist_subtasks_id: work === task ? null : work.id,
            status: 'assigned',
            start_date: open(toDay(day), users_id),
            end_time: timesAt(work, 0).end_time,
          }
          if (held.has(keyOf(row))) continue
          held.add(keyOf(row))
          ahead.push(row)
        }
      }
    }
  }
  return ahead
}

const keyOf = ({ users_id, checklist_tasks_id, checklist_subtasks_id, start_date }: Row) =>
  [users_id, checklist_tasks_id, checklist_subtasks_id ?? '', start_date].join(' ')

/** Returns a function that moves work from a day off to the next working day. It remembers its results. */
function openDays(records: Records) {
  const known = new Map<string, string>()
  return (day: string, user: number) => {
    const key = `${day} ${user}`
    const open = known.get(key) ?? workingDay(records, day, records.get('users', user))
    known.set(key, open)
    return open
  }
}

import { addDays, toDay } from '../../engine/dates'
import type { Records } from '../../engine/records'
import type { Row } from '../../engine/table'
import { toIds } from '../../engine/values'

interface Case {
  particulars: string
  status: string
  /** The number of days since the case began. */
  days: number
  /** The number of completed tasks. */
  done: number
}

/** Cases in every state. In the first one, the papers are collected, and the rest waits for the test run. */
const CASES: Case[] = [
  { particulars: 'Sunrise Towers, lift 3', status: 'In Progress', days: 2, done: 1 },
  { particulars: 'Lakeview Hospital, bed lift', status: 'Completed', days: 12, done: 5 },
  { particulars: 'City Mall, goods lift', status: 'Partially Completed', days: 6, done: 3 },
  { particulars: 'Green Park, lift 1', status: 'In Completed', days: 1, done: 0 },
  { particulars: 'Harbour Office, lifts 1 and 2', status: 'Just Added', days: -3, done: 0 },
]

export function seedCases(records: Records) {
  const [checklist] = records.where('chcklistmasters', { templatename: 'case' })
  if (checklist) for (const one of CASES) addCase(records, checklist, one)
}

function addCase(records: Records, checklist: Row, { particulars, status, days, done }: Case) {
  const start = addDays(records.now, -days)
  const person = checklist.created_by
  const instance = records.insert('case_instance', {
    checklist_id: checklist.id,
    checklist_case_id: checklist.id,
    particulars,
    start_date: toDay(start),
    start_time: '09:00:00',
    status,
    created_by: person,
    updated_by: person,
    ...(status === 'Completed' && { completion_date: toDay(addDays(start, 4)) }),
  })
  const tasks = records.where('chcklist_tasks', { checklist_id: checklist.id })
  // If a task has subtasks, only those are assigned.
  const pieces = tasks.flatMap((task, place) => {
    const subtasks = records.where('chcklist_subtasks', { checklist_tasks_id: task.id })
    return (subtasks.length ? subtasks : [task]).map((work) => ({ task, work, place }))
  })
  for (const [index, { task, work, place }] of pieces.entries()) {
    records.insert('casebased_tasks', {
      case_instance_id: instance.id,
      checklist_case_id: checklist.id,
      checklist_tasks_id: task.id,
      checklist_subtasks_id: work === task ? null : work.id,
      assignes: work.assignes,
      expected_date: toDay(addDays(start, place + 1)),
      expected_time: '18:00:00',
      status: 'assigned',
      ...(index < done && closing(addDays(start, place + 1), work, index)),
    })
  }
}

/** Returns the fields of a closed task. Every second one was closed a day late. */
function closing(date: Date, work: Row, index: number) {
  const late = index % 2
  return {
    status: 'completed',
    completion_date: `${toDay(addDays(date, late))} 17:00:00`,
    users_id: toIds(work.assignes)[0],
    remarks: late ? 'The caretaker was not there the day before' : '',
    time_taken_to_close: late - 1 / 24,
    without_slab: late ? 0 : 100,
    with_slab: 0,
    slab_flag: false,
  }
}

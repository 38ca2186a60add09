import { $tenant } from '@/frame/requests/http'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { wasRejected } from '@/kit/requests/rejections'
import { dayjs, readTimeStamp, STORED_DATE } from '@/kit/values/dates'
import { isBlank, sameId, type Id } from '@/kit/values/ids'
import { readCaseRows, type CaseTaskRow } from '../../cases/case-rows'

/** Whether a task can only be closed after another one. Subtasks wait for subtasks, and tasks for tasks. */
const waitsFor = (row: CaseTaskRow, other: CaseTaskRow) => {
  const field = isBlank(row.checklist_subtasks_id) ? 'checklist_tasks_id' : 'checklist_subtasks_id'
  return !isBlank(row.dependent_on) && sameId(row.dependent_on, other[field])
}

/** Returns the open tasks that can be closed since `before`, and those that wait for them in turn. */
function nextTasks(before: readonly CaseTaskRow[], now: readonly CaseTaskRow[]): CaseTaskRow[] {
  const open = now.filter(({ isStored }) => !isStored)
  const wasClosable = (id: Id) => before.some((row) => sameId(row.id, id) && row.isClosable)
  const next = new Set(open.filter(({ id, isClosable }) => isClosable && !wasClosable(id)))
  // Tasks that are added here are visited as well.
  for (const row of next) for (const later of open) if (waitsFor(later, row)) next.add(later)
  return [...next]
}

/**
 * Moves the tasks after a late one by its delay, so that the next person is not late as well. Dates that have
 * changed since `before` stay: the server or an earlier attempt has already moved them. Returns the tasks
 * that are due later by this delay.
 */
export async function moveNextTasks(instance: Id, before: readonly CaseTaskRow[], minutes: number) {
  const now = await readCaseRows(instance)
  const done = []
  for (const row of nextTasks(before, now)) {
    const old = before.find(({ id }) => sameId(id, row.id))
    const due = old && readTimeStamp(`${old.expected_date} ${old.expected_time}`)
    if (!due) continue
    const moved = dayjs(due).add(minutes, 'minute')
    const casebased_task = {
      expected_date: moved.format(STORED_DATE),
      expected_time: moved.format('HH:mm:ss'),
    }
    const isDue = ({ expected_date, expected_time }: Pick<CaseTaskRow, 'expected_date' | 'expected_time'>) =>
      row.expected_date === expected_date && row.expected_time === expected_time
    try {
      if (isDue(old)) await $tenant.put(path`casebased_tasks/${row.id}`, { casebased_task })
      else if (!isDue(casebased_task)) continue
      done.push({ row, ...casebased_task })
    } catch (error) {
      if (!wasRejected(error)) throw error
      logFailure('Expected date of a task', error)
    }
  }
  return done
}

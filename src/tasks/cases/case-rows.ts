import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import type { EvidenceFile } from '@/kit/answers/use-evidence'
import { global_push_toast } from '@/kit/messages/toast'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { refreshed } from '@/kit/requests/shared-record'
import { readTimeStamp, STORED_DATE } from '@/kit/values/dates'
import { isBlank, sameId, toIds, type Id } from '@/kit/values/ids'
import { openBefore, type ClassedCaseTask } from '../mytasks/due-class'
import type { TickedRow } from './save-plan'

interface StoredCaseTask extends Omit<ClassedCaseTask, 'get_dependent_data_list'> {
  id: Id
  checklist_tasks_id: Id
  task_name: string
  subtask_name: string | null
  assignes: Id[] | null
  /** The user who closed the task. */
  users_id?: Id | null
  assignes_list: string[] | null
  status: string
  completion_date: string | null
  remarks: string | null
  file_details: EvidenceFile[] | null
  form_data: unknown
  form_name: string | null
  completed_form_data: unknown
}

/** A task of a case, as shown to the people who close it. */
export interface CaseTaskRow extends StoredCaseTask, TickedRow {
  name: string
  /** Whether everything that the task depends on is done. */
  isClosable: boolean
  /** The names of the open tasks that have to be done first. Empty if there are none, or the task is closed. */
  waitsFor: string
  isStored: boolean
  isMine: boolean
}

export async function readCaseRows(instance: Id): Promise<CaseTaskRow[]> {
  const rows = listOf<StoredCaseTask>(
    await $tenant.get(path`casebased_tasks/${instance}/casebse_id?active=true`),
  )
  const user = session.text('USER_ID')
  return rows.map((row) => {
    const isStored = row.status === 'completed'
    const isSubtask = !isBlank(row.checklist_subtasks_id)
    const before = openBefore(row, rows)
    const names = before.map(({ task_name, subtask_name }) => (isSubtask && subtask_name) || task_name)
    return {
      ...row,
      name: (isSubtask && row.subtask_name) || row.task_name,
      completion_date: readTimeStamp(row.completion_date)?.format(STORED_DATE) ?? null,
      file_details: row.file_details ?? [],
      isClosable: before.length === 0,
      waitsFor: isStored ? '' : [...new Set(names)].join(', '),
      isStored,
      isMarked: isStored,
      isMine: toIds(row.assignes).some((id) => sameId(id, user)),
    }
  })
}

/**
 * Returns the latest rows, with what the user has marked since they were shown. Tasks that someone else has
 * closed stay as they are, and a message names them. `written` contains the ids that an earlier attempt may
 * have closed already.
 */
export async function latestRows(
  instance: Id,
  shown: readonly CaseTaskRow[],
  written: ReadonlySet<string>,
): Promise<CaseTaskRow[]> {
  const marks = shown.filter(({ isMarked, isStored }) => isMarked && !isStored)
  const taken: string[] = []
  const stored = await refreshed(shown, () => readCaseRows(instance))
  const rows = stored.map((row) => {
    const mark = marks.find(({ id }) => sameId(id, row.id))
    if (!mark) return row
    if (row.isStored && !written.has(String(row.id))) {
      taken.push(row.name)
      return row
    }
    const { isMarked, completion_date, remarks, file_details, completed_form_data } = mark
    return { ...row, isMarked, completion_date, remarks, file_details, completed_form_data, isStored: false }
  })
  if (taken.length)
    global_push_toast(
      'warning',
      `Already closed by someone else, and shown as they closed it: ${taken.join(', ')}`,
    )
  return rows
}

import { $tenant } from '@/frame/http'
import { session } from '@/frame/session'
import type { EvidenceFile } from '@/kit/answers/use-evidence'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { readTimeStamp, STORED_DATE } from '@/kit/values/dates'
import { isBlank, sameId, toIds, type Id } from '@/kit/values/ids'
import { mayClose, type ClassedCaseTask } from '../mytasks/due-class'
import type { TickedRow } from './save-plan'

interface StoredCaseTask extends Omit<ClassedCaseTask, 'get_dependent_data_list'> {
  id: Id
  checklist_tasks_id: Id
  task_name: string
  subtask_name: string | null
  assignes: Id[] | null
  /** Who has closed it. */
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

/** A task of a case in the dialog in which its people close it. */
export interface CaseTaskRow extends StoredCaseTask, TickedRow {
  name: string
  /** Everything on which it depends is done. */
  isClosable: boolean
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
    return {
      ...row,
      name: (!isBlank(row.checklist_subtasks_id) && row.subtask_name) || row.task_name,
      completion_date: readTimeStamp(row.completion_date)?.format(STORED_DATE) ?? null,
      file_details: row.file_details ?? [],
      isClosable: mayClose({ ...row, get_dependent_data_list: rows }),
      isStored,
      isMarked: isStored,
      isMine: toIds(row.assignes).some((id) => sameId(id, user)),
    }
  })
}

/** The rows about to be saved, with what others have closed since they were read. */
export async function withClosedMeanwhile(
  instance: Id,
  rows: readonly CaseTaskRow[],
): Promise<CaseTaskRow[]> {
  const closed = (await readCaseRows(instance)).filter(({ isStored }) => isStored)
  return rows.map((row) => {
    const isOwnMark = row.isMarked && !row.isStored
    return (!isOwnMark && closed.find(({ id }) => sameId(id, row.id))) || row
  })
}

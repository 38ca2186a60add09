import { currentOrigin } from '@/frame/session/origin'
import type { Step } from '@/kit/requests/chain'
import { changeShared, sharedEntries } from '@/kit/requests/shared-record'
import type { Id } from '@/kit/values/ids'
import { isOff } from '@/kit/values/switches'
import { putFields, readRecord, type AssignedRecord } from './assigned-record'
import type { StoredPlan } from './plan'
import type { Work } from './work'

/** What a form changes in a task or subtask: its plan, its assignees, or both. */
export interface Entries {
  plan?: Partial<StoredPlan>
  assignes?: Id[]
  department_list?: Id[]
}

/** Returns the step that saves a form's entries and keeps what others have changed in the meantime. */
export function storeEntries(
  work: Work,
  read: AssignedRecord,
  entries: () => Entries,
  /** Returns the same entries from a saved record. */
  entriesOf: (record: AssignedRecord) => Entries,
  /** Returns what else to save with them. */
  rest?: (record: AssignedRecord) => Partial<AssignedRecord> | undefined,
) {
  const origin = currentOrigin()
  const merge = sharedEntries(entriesOf(read), { plan: 'the plan' })
  let record = read
  let fields: Partial<AssignedRecord> = {}

  const step: Step = {
    failure: 'Not saved.',
    sends: entries,
    run: (sent: Entries) =>
      changeShared({
        held: record,
        look: () => readRecord(work),
        obstacle: ({ active }) => isOff(active) && 'It has been deleted in the meantime.',
        async write(now) {
          const { plan, ...people } = merge(sent, entriesOf(now))
          fields = { ...plan, ...people }
          const saved = { ...fields, ...rest?.(now) }
          await putFields(work, saved, origin)
          record = { ...now, ...saved }
        },
      }),
  }
  /** After the step, `record` returns the saved record, and `fields` the part of it that the form edits. */
  return { step, record: () => record, fields: () => fields }
}

import { currentOrigin } from '@/frame/session/origin'
import type { Step } from '@/kit/requests/chain'
import { changeShared, sharedEntries } from '@/kit/requests/shared-record'
import type { Id } from '@/kit/values/ids'
import { isOff } from '@/kit/values/switches'
import { putFields, readRecord, type AssignedRecord } from './assigned-record'
import type { StoredPlan } from './plan'
import type { Work } from './work'

/** What a form says of a task or subtask: when it is due, who does it, or both. */
export interface Entries {
  plan?: Partial<StoredPlan>
  assignes?: Id[]
  department_list?: Id[]
}

/** Stores the entries of a form over what others have made of the record since it was read. */
export function storeEntries(
  work: Work,
  read: AssignedRecord,
  entries: () => Entries,
  /** The same entries, as a record holds them. */
  entriesOf: (record: AssignedRecord) => Entries,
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
          await putFields(work, fields, origin)
          record = { ...now, ...fields }
        },
      }),
  }
  /** Afterwards: the record, and what of it has been written. */
  return { step, record: () => record, fields: () => fields }
}

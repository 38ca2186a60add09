import { $tenant } from '@/frame/http'
import { formErrors } from '@/kit/messages/toast'
import { logFailure } from '@/kit/requests/log'
import { sendAll } from '@/kit/requests/requests'
import { reasonOf } from '@/kit/requests/save-failure'
import { addressOf, wrapped, type AssignedRecord } from '../../plan/assigned-record'
import type { Work } from '../../plan/work'

interface Target {
  work: Work
  name?: string | null
}

/** More are not named one by one. */
const MOST_NAMES = 3

/** The writes of one form into tasks and subtasks; another try with the same fields repeats only what has failed. */
export function recordWrites() {
  const stored = new Map<string, { sent: string; record: AssignedRecord }>()
  const errors = formErrors()

  async function put(work: Work, fields: object): Promise<AssignedRecord> {
    const address = addressOf(work)
    const sent = JSON.stringify(fields)
    const before = stored.get(address)
    if (before?.sent === sent) return before.record
    const { data } = await $tenant.put<{ data: AssignedRecord }>(address, wrapped(work, fields))
    stored.set(address, { sent, record: data.data })
    return data.data
  }

  /** Answers whether all have got the fields; the user is told which have not. */
  async function putAll(targets: readonly Target[], fields: object): Promise<boolean> {
    errors.takeBack()
    const { failed } = await sendAll(targets, ({ work }) => put(work, fields))
    const [first] = failed
    if (!first) return true
    logFailure('Tasks', first.error)
    const names = failed.map(({ item }) => item.name)
    const which = names.length > MOST_NAMES ? `${names.length} of ${targets.length}` : names.join(', ')
    errors.tell(`Not saved: ${which}. ${reasonOf(first.error)}`)
    return false
  }

  return { put, putAll }
}

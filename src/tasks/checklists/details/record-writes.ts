import { $tenant } from '@/frame/requests/http'
import { missing } from '@/kit/requests/halfway'
import { sendAll } from '@/kit/requests/send-all'
import { addressOf, wrapped, type AssignedRecord } from '../../plan/assigned-record'
import type { Work } from '../../plan/work'

interface Target {
  work: Work
  name?: string | null
}

/** The writes of one form into tasks and subtasks; another try with the same fields repeats only what has failed. */
export function recordWrites() {
  const stored = new Map<string, { sent: string; record?: AssignedRecord }>()

  /** Only tasks are answered as they are stored. */
  async function put(work: Work, fields: object): Promise<AssignedRecord | undefined> {
    const address = addressOf(work)
    const sent = JSON.stringify(fields)
    const before = stored.get(address)
    if (before?.sent === sent) return before.record
    const { data } = await $tenant.put<{ data?: AssignedRecord } | null>(address, wrapped(work, fields))
    stored.set(address, { sent, record: data?.data })
    return data?.data
  }

  /** Fails with the names of those that have not got the fields. */
  async function putAll(targets: readonly Target[], fields: object) {
    const { failed } = await sendAll(targets, ({ work }) => put(work, fields))
    if (failed.length) throw missing(failed, ({ name }) => name)
  }

  return { put, putAll }
}

import { $tenant } from '@/frame/requests/http'
import { notSaved } from '@/kit/requests/partly-saved'
import { sendAll } from '@/kit/requests/send-all'
import { addressOf, wrapped, type AssignedRecord } from '../../plan/assigned-record'
import type { Work } from '../../plan/work'

interface Target {
  work: Work
  name?: string | null
}

/** Returns functions that save a form's fields in tasks and subtasks. A retry repeats only what failed. */
export function recordWrites() {
  const stored = new Map<string, { sent: string; record?: AssignedRecord }>()

  /** Saves the fields. Returns the saved record, which the server only sends for tasks. */
  async function put(work: Work, fields: object): Promise<AssignedRecord | undefined> {
    const address = addressOf(work)
    const sent = JSON.stringify(fields)
    const before = stored.get(address)
    if (before?.sent === sent) return before.record
    const { data } = await $tenant.put<{ data?: AssignedRecord } | null>(address, wrapped(work, fields))
    stored.set(address, { sent, record: data?.data })
    return data?.data
  }

  /** Saves the fields in several records. Throws an error that names those that failed. */
  async function putAll(targets: readonly Target[], fields: object) {
    const { failed } = await sendAll(targets, ({ work }) => put(work, fields))
    if (failed.length) throw notSaved(failed, ({ name }) => name)
  }

  return { put, putAll }
}

import { $tenant } from '@/frame/requests/http'
import type { StoredRecord } from '@/frame/masters/definition'
import { listOf } from '@/kit/requests/list-of'
import { sameValues } from '@/kit/values/ids'

/** The fields that identify a checklist, a task or a subtask in its list. */
const TEXTS = ['name', 'description', 'templatename'] as const

/**
 * Finds records that may have been added although the response was lost, by name, description and template.
 */
export const findAdded = async (list: string, sent: { [Name in (typeof TEXTS)[number]]?: unknown }) =>
  listOf<StoredRecord>(await $tenant.get(list)).filter((record) => sameValues(record, sent, ...TEXTS))

import { $tenant } from '@/frame/requests/http'
import type { StoredRecord } from '@/frame/masters/definition'
import { listOf } from '@/kit/requests/list-of'
import { alike } from '@/kit/values/ids'

/** The texts by which a checklist, a task or a subtask is told from its neighbours. */
const TEXTS = ['name', 'description', 'templatename'] as const

/** Finds what may have been added although its answer was lost: all in its list with the same texts. */
export const findAdded = async (list: string, sent: { [Name in (typeof TEXTS)[number]]?: unknown }) =>
  listOf<StoredRecord>(await $tenant.get(list)).filter((record) => alike(record, sent, ...TEXTS))

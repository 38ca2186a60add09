import { syncFormRows } from '@/analytics/report-sync'
import { $tenant } from '@/frame/http'
import { session } from '@/frame/session'
import { global_push_toast } from '@/kit/messages/toast'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { reasonOf } from '@/kit/requests/save-failure'
import { dayjs, STORED_DATE } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'
import { findSent, markSent, rowsToStore, type GridLine, type Stamp, type StoredRow } from './grid-rows'
import { fieldsOf, type MasterForm } from './master-form'

/** The signed-in user, now. */
export function stamp(): Stamp {
  const now = dayjs()
  return {
    updated_by: session.text('USER_NAME'),
    updated_at: now.format(STORED_DATE),
    updated_time: now.format('HH:mm:ss'),
  }
}

export async function storedRows({ id }: MasterForm): Promise<StoredRow[]> {
  const { data } = await $tenant.get<{ data: { completed_form_data: StoredRow[] | null } }>(
    path`form_maintenance/${id}`,
  )
  return data.data.completed_form_data ?? []
}

/** A form is stored with all its rows at once: what others have filled in meanwhile is read and stored with them. */
export async function storeLines(form: MasterForm, lines: readonly GridLine[]): Promise<void> {
  const start = performance.now()
  const stored = await storedRows(form)
  findSent(lines, stored)
  const completed_form_data = rowsToStore(fieldsOf(form), lines, stored, stamp())
  markSent(lines, stored)
  const { data } = await $tenant.put<{ data: { id: Id } }>(path`form_maintenance/${form.id}`, {
    form_maintenance: { completed_form_data },
  })
  syncFormRows(data.data.id)
  const added = lines.filter(({ place }) => place === null)
  if (added.length) void lookAfter(form, added, performance.now() - start)
}

const SLOWER = 2
const LEAST = 500

/**
 * Somebody who saves at the same moment has read the rows without the new ones, and stores them so. Once that must have
 * happened, what has gone is stored again. The user has gone on long since.
 */
async function lookAfter(form: MasterForm, added: readonly GridLine[], duration: number) {
  await new Promise((resolve) => setTimeout(resolve, LEAST + SLOWER * duration))
  const stored = await storedRows(form).catch((error) => logFailure('Rows of a form', error))
  if (!stored) return
  findSent(added, stored)
  const lost = added.filter(({ place }) => place === null)
  if (lost.length === 0) return
  try {
    await storeLines(form, lost)
  } catch (error) {
    logFailure('Rows of a form', error)
    const rows = lost.length === 1 ? 'Your row' : `${lost.length} of your rows`
    global_push_toast('error', `${rows} in ${form.form_name} had to be saved again. ${reasonOf(error)}`)
  }
}

import { syncFormRows } from '@/analytics/report-sync'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { global_push_toast } from '@/kit/messages/toast'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { reasonOf } from '@/kit/requests/save-failure'
import { dayjs, STORED_DATE } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'
import { linesLost, rowsToStore, type GridLine, type Stamp } from './grid-rows'
import { fieldsOf, type MasterForm, type StoredRow } from './master-form'

/** Returns the signed-in user and the current time, as rows save them. */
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

/** The maximum number of checks for overwritten rows: several people can save at the same time. */
const LOOKS = 3

/**
 * Saves lines of a form. The server saves all rows together, so other people's rows are loaded and sent too.
 */
export async function storeLines(form: MasterForm, lines: readonly GridLine[], looks = LOOKS): Promise<void> {
  const start = performance.now()
  const stored = await storedRows(form)
  const { rows, places } = rowsToStore(fieldsOf(form), lines, stored, stamp())
  places.forEach((place, line) => (line.sentTo = place))
  const { data } = await $tenant.put<{ data: { id: Id } }>(path`form_maintenance/${form.id}`, {
    form_maintenance: { completed_form_data: rows },
  })
  syncFormRows(data.data.id)
  if (!places.size || !looks) return
  const othersTake = MIN_DELAY + SLOWDOWN * (performance.now() - start)
  setTimeout(() => void restoreOverwritten(form, [...places.keys()], looks - 1), othersTake)
}

/**
 * The check waits `MIN_DELAY` milliseconds, plus `SLOWDOWN` times as long as the save took, because others
 * may be slower.
 */
const MIN_DELAY = 500
const SLOWDOWN = 2

/** Saves rows again if someone who had loaded the form without them has overwritten them. */
async function restoreOverwritten(form: MasterForm, written: readonly GridLine[], looks: number) {
  let lost: GridLine[] = []
  try {
    lost = linesLost(written, await storedRows(form))
    if (lost.length) await storeLines(form, lost, looks)
  } catch (error) {
    logFailure('Rows of a form', error)
    if (lost.length === 0) return
    global_push_toast(
      'error',
      `${form.form_name}: others have overwritten ${lost.length} of your rows. ${reasonOf(error)}`,
    )
  }
}

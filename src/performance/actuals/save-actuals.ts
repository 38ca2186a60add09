import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { logFailure } from '@/kit/requests/log'
import { fewNames } from '@/kit/requests/partly-saved'
import { path } from '@/kit/requests/path'
import { sendAll } from '@/kit/requests/send-all'
import { PartlySavedError, reasonOf } from '@/kit/requests/save-failure'
import { answerOr } from '@/kit/requests/shared-record'
import type { Id } from '@/kit/values/ids'
import { monthKey, type Month } from '../year/appraisal-year'
import type { Pair } from '../targets/read-targets'
import type { ActualRow } from './actual-record'
import { actualName } from './actual-rows'
import { readActuals } from './read-actuals'
import { catchUp, refuseReplacing } from './shared-results'

interface ActualsSave {
  year: string
  /** Some employee KPIs, or the id of one employee for all of their KPIs. */
  whose: readonly Pair[] | Id
  months: readonly Month[]
}

/**
 * Returns a function that saves all rows of the given tables, one table after another. It loads the latest
 * actuals first, to avoid duplicates and to keep what others have entered in rows not edited here.
 */
export function actualsSave({ year, whose, months }: ActualsSave) {
  let mayBeSaved = false

  const ownerOf = ({ origin_emp_id, origin_kpi_id, target_kpi_id }: ActualRow['kpi']) =>
    Array.isArray(whose)
      ? { kpi_id: origin_kpi_id, emp_id: origin_emp_id }
      : { kpi_id: target_kpi_id, emp_id: whose as Id }
  const keyOf = (kpi: ActualRow['kpi']) => Object.values(ownerOf(kpi)).join(' ')

  /** Loads the latest actuals into the rows. Returns those where the user and others disagree. */
  async function changedRows(rows: readonly ActualRow[]) {
    const data = await answerOr([], async () => (await readActuals(year, whose)).data)
    const known = new Map(data.map((kpi) => [keyOf(kpi), kpi]))
    return rows.filter((row) => {
      const kpi = known.get(keyOf(row.kpi))
      if (!kpi) return false
      const month = monthKey(months.find(({ monthname }) => monthname === row.month)!)
      row.actual_id = (kpi[`${month}_actual_id`] || null) as Id | null
      return catchUp(row, kpi[`${month}_actual`] ?? '')
    })
  }

  async function write(row: ActualRow) {
    const { kpi, month, actual, actual_id } = row
    const { kpi_id, emp_id } = ownerOf(kpi)
    const monthly__actual = {
      month,
      actual,
      kpi_id,
      year,
      emp_id,
      ...(actual_id ? { original_id: actual_id } : {}),
      ...(Array.isArray(whose) ? { entity: session.text('ENTITY_ID') } : {}),
    }
    await (actual_id
      ? $tenant.put(path`monthly_actual/${actual_id}`, { monthly__actual })
      : $tenant.post('monthly_actual', { monthly__actual }))
    row.stored = actual
  }

  return async (...tables: readonly ActualRow[][]) => {
    const all = tables.flat()
    const missing = new Set(all)
    try {
      const others = await changedRows(all)
      // After an incomplete save, these changes may come from that save.
      if (!mayBeSaved) refuseReplacing(others)
      mayBeSaved = true
      for (const rows of tables) {
        const { done, failed } = await sendAll(rows, write)
        for (const { item } of done) missing.delete(item)
        if (failed.length) throw failed[0]!.error
      }
      mayBeSaved = false
    } catch (error) {
      logFailure('Actuals', error)
      const names = [...missing].map((row) => `"${actualName(row)}"`)
      throw new PartlySavedError(
        `${missing.size} of ${all.length} actuals were not saved: ${fewNames(names)}. ${reasonOf(error)}`,
      )
    }
  }
}

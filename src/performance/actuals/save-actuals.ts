import { $tenant } from '@/frame/http'
import { session } from '@/frame/session'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { sendAll } from '@/kit/requests/requests'
import { HalfwayError, reasonOf } from '@/kit/requests/save-failure'
import type { Id } from '@/kit/values/ids'
import { monthKey, type Month } from '../year/appraisal-year'
import type { Pair } from '../targets/read-targets'
import type { ActualRow } from './actual-record'
import { readActuals } from './read-actuals'

interface ActualsSave {
  year: string
  /** Employee KPIs, or the one employee whose KPIs are all there. */
  whose: readonly Pair[] | Id
  months: readonly Month[]
}

/**
 * Stores every row that it is given, whatever has changed, one table after another. After a save that has failed in part
 * the next one looks first for what is there, so that no result is stored twice.
 */
export function actualsSave({ year, whose, months }: ActualsSave) {
  let isUncertain = false

  const ownerOf = ({ origin_emp_id, origin_kpi_id, target_kpi_id }: ActualRow['kpi']) =>
    Array.isArray(whose)
      ? { kpi_id: origin_kpi_id, emp_id: origin_emp_id }
      : { kpi_id: target_kpi_id, emp_id: whose as Id }
  const keyOf = (kpi: ActualRow['kpi']) => Object.values(ownerOf(kpi)).join(' ')

  async function takeIds(rows: readonly ActualRow[]) {
    const { data } = await readActuals(year, whose)
    const stored = new Map(data.map((kpi) => [keyOf(kpi), kpi]))
    for (const row of rows) {
      const month = months.find(({ monthname }) => monthname === row.month)!
      row.actual_id = (stored.get(keyOf(row.kpi))?.[`${monthKey(month)}_actual_id`] || null) as Id | null
    }
  }

  const write = ({ kpi, month, actual, actual_id }: ActualRow) => {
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
    return actual_id
      ? $tenant.put(path`monthly_actual/${actual_id}`, { monthly__actual })
      : $tenant.post('monthly_actual', { monthly__actual })
  }

  return async (...tables: readonly ActualRow[][]) => {
    let missing = tables.flat().length
    const all = missing
    try {
      if (isUncertain) await takeIds(tables.flat())
      isUncertain = true
      for (const rows of tables) {
        const { done, failed } = await sendAll(rows, write)
        missing -= done.length
        if (failed.length) throw failed[0]!.error
      }
      isUncertain = false
    } catch (error) {
      logFailure('Actuals', error)
      throw new HalfwayError(`${missing} of ${all} actuals were not saved. ${reasonOf(error)}`)
    }
  }
}

import { $tenant } from '@/frame/http'
import { session } from '@/frame/session'
import { path } from '@/kit/requests/path'
import { sendAll } from '@/kit/requests/requests'
import { sameId, type Id } from '@/kit/values/ids'
import { monthKey, type Month } from '../year/appraisal-year'
import type { Pair } from '../targets/read-targets'
import type { ActualRow } from './actual-record'
import { readActuals } from './read-actuals'

interface ActualsSave {
  year: string
  whose: readonly Pair[] | Id
  months: readonly Month[]
  /** The results name the entity as well. */
  withEntity: boolean
}

/**
 * Stores every row that it is given, whatever has changed. After a save that has failed in part the next one looks first
 * for what is there, so that no result is stored twice. Answers why some rows were not stored.
 */
export function actualsSave({ year, whose, months, withEntity }: ActualsSave) {
  let isUncertain = false

  async function takeIds(rows: readonly ActualRow[]) {
    const { data } = await readActuals(year, whose)
    for (const row of rows) {
      const stored = data.find(
        (kpi) =>
          sameId(kpi.origin_emp_id, row.kpi.origin_emp_id) &&
          sameId(kpi.origin_kpi_id, row.kpi.origin_kpi_id),
      )
      const month = months.find(({ monthname }) => monthname === row.month)!
      row.actual_id = (stored?.[`${monthKey(month)}_actual_id`] || null) as Id | null
    }
  }

  const write = ({ kpi, month, actual, actual_id }: ActualRow) => {
    const monthly__actual = {
      month,
      actual,
      kpi_id: kpi.origin_kpi_id,
      year,
      emp_id: kpi.origin_emp_id,
      ...(actual_id ? { original_id: actual_id } : {}),
      ...(withEntity ? { entity: session.text('ENTITY_ID') } : {}),
    }
    return actual_id
      ? $tenant.put(path`monthly_actual/${actual_id}`, { monthly__actual })
      : $tenant.post('monthly_actual', { monthly__actual })
  }

  return async (rows: readonly ActualRow[]): Promise<{ count: number; error: unknown } | null> => {
    try {
      if (isUncertain) await takeIds(rows)
    } catch (error) {
      return { count: rows.length, error }
    }
    const { failed } = await sendAll(rows, write)
    isUncertain = failed.length > 0
    return failed.length ? { count: failed.length, error: failed[0]!.error } : null
  }
}

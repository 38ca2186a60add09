import { ref } from 'vue'
import { pageClient } from '@/frame/requests/http'
import { addserialnumber } from '@/kit/values/list-rows'
import { listOf, rowsOrNone } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { useAnsweredRows } from '@/kit/lists/answered-rows'

/** Sent in place of an empty filter. */
export const NONE = 'no'

/** Returns the value of a filter, or `NONE` if it is empty. */
export const orNone = <Value>(choice: Value | null | undefined) =>
  choice === null || choice === undefined || choice === '' || (Array.isArray(choice) && !choice.length)
    ? NONE
    : choice

/** Loads a sales and stock report from an address, and the number of months that it covers. */
export function useStockReport<Row extends object>(address: string) {
  const client = pageClient()
  const report = useAnsweredRows<Row>(address)
  const months = ref<unknown>(NONE)

  /** Loads the number of months. If that fails, the server decides. */
  async function readMonths() {
    try {
      const [first] = listOf<{ month: unknown }>(await client.get('get_month'))
      months.value = orNone(first?.month)
    } catch (error) {
      logFailure('Months', error)
    }
  }

  const read = <Found>(from: string, params: object) => rowsOrNone<Found>(client.get(from, { params }))

  return {
    client,
    report,
    read,
    readMonths,
    ask: (params: object) => report.ask(async () => addserialnumber(await read<Row>(address, params), 'sno')),
    /** Returns the period to send with a request for the report. */
    span: () => ({ no_of_months: months.value, no_of_weeks: 4, rotation: NONE }),
  }
}

import { ref } from 'vue'
import { pageClient } from '@/frame/requests/http'
import { addserialnumber } from '@/kit/values/list-rows'
import { listOf } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { useAnsweredRows } from '@/kit/lists/answered-rows'

/** What is sent in place of a choice that was not made. */
export const NONE = 'no'

/** The choice, or the word for none. */
export const orNone = <Value>(choice: Value | null | undefined) =>
  choice === null || choice === undefined || choice === '' || (Array.isArray(choice) && !choice.length)
    ? NONE
    : choice

/** The sales and stock behind one address, and the months over which they are reckoned. */
export function useStockReport<Row extends object>(address: string) {
  const client = pageClient()
  const report = useAnsweredRows<Row>(address)
  const months = ref<unknown>(NONE)

  /** Without them the report is reckoned as the back end thinks best. */
  async function readMonths() {
    try {
      const [first] = listOf<{ month: unknown }>(await client.get('get_month'))
      months.value = orNone(first?.month)
    } catch (error) {
      logFailure('Months', error)
    }
  }

  const read = async <Found>(from: string, params: object) =>
    listOf<Found>(await client.get(from, { params }))

  return {
    client,
    report,
    read,
    readMonths,
    ask: (params: object) => report.ask(async () => addserialnumber(await read<Row>(address, params), 'sno')),
    /** Goes with every question but the first of some. */
    span: () => ({ no_of_months: months.value, no_of_weeks: 4, rotation: NONE }),
  }
}

import { useRecordList } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import { derivedList } from '@/kit/lists/listed-rows'
import { groupPayouts, type Payout } from './group-payouts'

interface Options<Row extends Payout> {
  address: string
  params: () => Record<string, unknown>
  /** The fields that identify a payee. */
  keys: readonly (keyof Row)[]
  /** Filters the rows that the server returns. */
  isShown?: (row: Row) => boolean
}

/** Lists the current pay-out periods, and those that have been replaced. */
export function usePayouts<Row extends Payout>({
  address,
  params,
  keys,
  isShown = () => true,
}: Options<Row>) {
  function payoutsThatAre(active: boolean, groupedBy: readonly (keyof Row)[]) {
    const list = useRecordList<Row>(address, {
      params: () => ({ ...params(), active, entity_id: session.text('ENTITY_ID') }),
    })
    return derivedList(() => groupPayouts(list.rows.filter(isShown), groupedBy), list)
  }
  return {
    current: payoutsThatAre(true, keys),
    // Each replaced set of periods has its own row.
    ended: payoutsThatAre(false, [...keys, 'type', 'effective_from', 'unique_string']),
  }
}

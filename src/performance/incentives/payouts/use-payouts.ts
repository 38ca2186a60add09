import { useRecordList } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import { derivedList } from '@/kit/lists/listed-rows'
import { groupPayouts, type Payout } from './group-payouts'

interface Options<Row extends Payout> {
  address: string
  params: () => Record<string, unknown>
  /** What tells those who are paid apart. */
  keys: readonly (keyof Row)[]
  /** Narrows what the back end has answered. */
  isShown?: (row: Row) => boolean
}

/** When people are paid, and when they were paid before that was changed. */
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
    // Each set of periods that has been replaced is a row of its own.
    ended: payoutsThatAre(false, [...keys, 'type', 'effective_from', 'unique_string']),
  }
}

import { $api } from '@/frame/requests/http'
import type { Step } from '@/kit/requests/chain'
import { logFailure } from '@/kit/requests/log'
import { readLiftSummaries } from '../quotations/write/quoted-lifts'

/**
 * Returns the step that marks the lifts of a quotation or contract before it is submitted, so that they do not get
 * another one. The server marks all of its lifts, so this is left out if any of them is in use. A failure does not
 * stop the submission.
 */
export function reserveLifts(
  table_name: 'quotation_details' | 'contract_details',
  table_id: () => number,
  lift_ids: readonly number[],
  readStatuses = async () => (await readLiftSummaries(lift_ids)).map(({ status }) => status ?? ''),
): Step {
  async function reserve() {
    const statuses = await readStatuses()
    const { WITHOUT_CONTRACT } = await import('./bulk-actions')
    const areFree = statuses.every((status) => WITHOUT_CONTRACT.includes(status))
    if (statuses.length === lift_ids.length && areFree)
      await $api.get('/updateStatus/forLift', {
        params: { status: 'Quotation Created', table_name, table_id: table_id() },
      })
  }
  return {
    failure: 'The lifts were not reserved.',
    run: () => reserve().catch((error) => logFailure('Reserved lifts', error)),
  }
}

/*
 * Builds the ordered steps that save new discounts for a quotation or approve it. Before either
 * sequence writes anything, it reads the quotation again and stops with a `FinalError` if it no
 * longer matches what the user opened. The lines come from a function, so each step uses the
 * discounts and ticks as they are when it runs. A repricing saves the total and version first,
 * then the new lines, and removes the old ones last. An approval saves the status, the ticks and
 * the decision in this order, and then updates the status from the approvals.
 */
import { approvalOf } from '@/approvals/decide'
import { updateRecordStatus } from '@/approvals/record-status'
import { $http, $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import type { Step } from '@/kit/requests/chain'
import { path } from '@/kit/requests/path'
import { FinalError } from '@/kit/requests/save-failure'
import { refreshed } from '@/kit/requests/shared-record'
import type { Id } from '@/kit/values/ids'
import { numberOf } from '../schedules/figures'
import { readQuotation, readQuotedLines, type Quotation, type QuotedLine } from './priced-reads'
import { pricedRecord, totalOf } from './prices'
import { lineStore } from './store-lines'

/** Returns a key for a line of a quotation. It changes with the discounts. */
export const keyOf = (line: Pick<QuotedLine, 'mr_item_id' | 'discount_rate' | 'discount_per'>) =>
  [line.mr_item_id, numberOf(line.discount_rate), numberOf(line.discount_per)].join()

/**
 * The lines are not deleted. They stay stored with `active: false`.
 */
export const removeLines = (ids: readonly Id[]) =>
  $tenant.put('/update_mr_quotation_item_false', { mrq_items: ids.map((id) => ({ id, active: false })) })

const CHANGED = 'Someone else has worked on this quotation in the meantime. Open it again.'

/** Returns the steps that save changed discounts as the next version of a quotation. */
export function versionSteps(known: Quotation, lines: () => readonly QuotedLine[]): Step[] {
  const { id: quotationId } = known
  const next = Number(known.version) + 1
  /** The total that an earlier attempt may have saved. */
  let tried: string | 0 | undefined
  // The discounts are part of the key, so a line stored at 50 by an earlier attempt does not match
  // the same item now wanted at 100.
  const storeLines = lineStore<QuotedLine>({
    // Only lines of the next version count as stored. The lines of the known version must not be
    // touched until the last step.
    read: async () =>
      (await readQuotedLines(quotationId))
        .filter((line) => Number(line.version) === next)
        .map((line) => ({ id: line.mqi_id, key: keyOf(line) })),
    keyOf,
    create: (line) =>
      $tenant.post('/mr_quotation_item', {
        mr_quotation_item: {
          mr_quotation_id: line.mr_quotation_id,
          mr_id: line.mr_id,
          mr_item_id: line.mr_item_id,
          ...pricedRecord(line),
          version: next,
        },
      }),
    remove: (id) => removeLines([id]),
  })
  return [
    {
      failure: 'The quotation was not changed.',
      sends: () => totalOf(lines()),
      async run() {
        const now = await refreshed(known, () => readQuotation(quotationId))
        // If version 1 is known and an attempt saved version 2 with 800.00 before its response was
        // lost, the retry finds version 2 and the same total, and goes on. A total of 880.00 stops
        // it.
        const isOwn =
          Number(now.version) === next && tried !== undefined && numberOf(now.total_amt) === numberOf(tried)
        if (now.status !== known.status || (Number(now.version) !== Number(known.version) && !isOwn))
          throw new FinalError(CHANGED)
        // `tried` is set before the request, so it is known even if the response never arrives.
        const total_amt = (tried = totalOf(lines()))
        await $http.put(path`/mr_quotation/${quotationId}`, {
          mr_quotation: { version: next, updated_by: session.number('USER_ID'), total_amt },
        })
      },
    },
    {
      failure: 'The quotation has its new total, but some lines still have the old prices.',
      sends: lines,
      run: () => storeLines(lines()),
    },
    {
      failure: 'The new lines are saved, but the old ones are still there.',
      // This runs last because the quotation would have no active lines if the old ones went first
      // and saving then failed.
      run: () => removeLines(lines().flatMap(({ mqi_id, outdated }) => [mqi_id, ...outdated])),
    },
  ]
}

/** Returns the steps that approve a quotation, with the user's choice for each line. */
export function approveSteps(known: Quotation, lines: () => readonly QuotedLine[]): Step[] {
  const { id: quotationId } = known
  const approval = approvalOf('MRQuotation', Number(quotationId))
  const refresh = () => updateRecordStatus('MRQuotation', Number(quotationId))
  /** The quotation is marked as approved first. If a later step fails, its approvals determine its status. */
  const orTakeBack = async (step: Promise<unknown>) => {
    try {
      await step
    } catch (error) {
      // An error of the refresh is dropped, so that the caller gets the error of the step itself.
      await refresh().catch(() => {})
      throw error
    }
  }
  return [
    {
      failure: 'The quotation was not approved.',
      async run() {
        const look = refreshed(known, () => readQuotation(quotationId))
        const [now, isOpen] = await Promise.all([look, approval.isOpen()])
        // The status is not compared, so one that an earlier attempt has already written does not
        // by itself stop a retry.
        if (!isOpen || Number(now.version) !== Number(known.version)) throw new FinalError(CHANGED)
        const mr_quotation = { status: 'Quotation Approved' }
        await orTakeBack($http.put(path`/mr_quotation/${quotationId}`, { mr_quotation }))
      },
    },
    {
      failure: 'Your ticks were not saved, and nothing is approved yet.',
      sends: lines,
      run: () =>
        orTakeBack(
          $tenant.put('/multi_update_mr_quot_items', {
            mr_quot_items: lines().map(({ mqi_id: id, discount_rate, discount_per, approval_flag }) => ({
              id,
              discount_rate,
              discount_per,
              approval_flag: approval_flag ?? false,
            })),
          }),
        ),
    },
    { failure: 'Your approval was not saved.', run: () => orTakeBack(approval.decide('approve')) },
    { failure: 'Your approval is saved, but the quotation does not show it yet.', run: refresh },
  ]
}

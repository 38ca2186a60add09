/*
 * Prepares a listed bill for approval and builds the steps that approve it. A kind of tax missing
 * from the list is fetched first, because both the comparison of entries and the amounts depend on
 * it. The steps share one merge function and run in a fixed order: corrections are stored while
 * the bill is undecided, then the decision is recorded, and the status of the bill comes last.
 */
import { approvalOf } from '@/approvals/decide'
import { updateRecordStatus } from '@/approvals/record-status'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { restoreBlanks } from '@/kit/forms/restore-blanks'
import type { Step } from '@/kit/requests/chain'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { answerOr, sharedEntries } from '@/kit/requests/shared-record'
import { billAmounts, taxKindOf, vendorNumber, type BillEntries, type BillLine } from '../bill'
import { whileUndecided, type ListedBill } from '../bill-lists'

export const entriesOf = ({ tax_flag, hsn, narration, vendor_no }: ListedBill): BillEntries => ({
  tax_flag: taxKindOf(tax_flag),
  hsn,
  narration,
  vendor_no,
})

/** Adds the kind of tax from the print data, if the list of bills does not include it. */
export async function withTax(bill: ListedBill): Promise<ListedBill> {
  // Bills that already have a recognised kind of tax cost no extra request.
  if (taxKindOf(bill.tax_flag) !== null) return bill
  const params = { id: bill.id, buildingid: 'no_buildingid' }
  const tax_flag = await answerOr(
    null,
    async () => listOf<ListedBill>(await $tenant.get('/billing_detailsPDF', { params }))[0]?.tax_flag,
  )
  return { ...bill, tax_flag }
}

/** Returns the steps that save the approver's corrections and then approve the bill. */
export function approveSteps(
  bill: ListedBill,
  approval: ReturnType<typeof approvalOf>,
  form: () => BillEntries,
  billed: () => readonly BillLine[],
): Step[] {
  // Created once, outside the step, so that a repeated run still compares with the entries the
  // approver started from.
  const merge = sharedEntries(entriesOf(bill), {
    tax_flag: 'the tax',
    hsn: 'the HSN',
    narration: 'the narration',
    vendor_no: 'the vendor number',
  })
  return [
    {
      failure: 'The bill was not approved.',
      sends: form,
      // `form` and `billed` are called when the step runs, so they return what is entered then,
      // not what was there when the steps were built.
      run: () =>
        whileUndecided(bill, async (now) => {
          // If one approver decides for all on this level, someone else may have been faster.
          await approval.needTurn()
          // The fresh bill may lack the tax just as the list did. Falling back to `bill.tax_flag`
          // keeps this gap from looking like a change made by someone else.
          const stored = entriesOf({ ...now, tax_flag: now.tax_flag ?? bill.tax_flag })
          const merged = merge(form(), stored)
          // The vendor number is converted after the merge, which therefore compares the entries
          // in the form in which they were stored.
          const entries = { ...merged, vendor_no: vendorNumber(merged.vendor_no) }
          const billing_details = {
            contract_no: bill.contract_no,
            ...restoreBlanks(entries, stored, now),
            ...billAmounts(billed(), merged.tax_flag!),
            updated_by: session.number('USER_ID'),
          }
          await $tenant.put(path`/billing_details/${bill.id}`, { billing_details })
        }),
    },
    { failure: 'The bill was not approved.', run: () => approval.decide('approve') },
    {
      failure: 'Your approval is saved, but the bill does not show it yet.',
      run: () => updateRecordStatus('Billing', bill.id),
    },
  ]
}

/*
 * Follows the demerge of lifts from a contract through the request, the review and the approval.
 * One test checks the pure function that sorts reviewed rows into changes, and the others operate
 * the pages in a client and compare the result with the rows in the test backend. Several of them
 * make a request fail, lose its response or change data behind an open page, to check that nothing
 * is saved twice or overwritten. State is shared through the backend, so a second client continues
 * where the first one stopped.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../../backend/backend'
import { openClient } from '../../../../test/client'
import { Person } from '../../../../test/person'
import { approvalOpener } from '@/approvals/ask-approvers'
import { readApprovalLevels } from '@/approvals/levels'
import { $api } from '@/frame/requests/http'
import { shownDate, today } from '@/kit/values/dates'
import { readStoredContract } from '../stored-contract'
import { readDemerges } from './stored-demerges'
import { reviewChanges, type ReviewedDemerge } from './request'

/**
 * The defaults describe a demerge that is stored but not yet active, and that the review leaves as
 * it is. Tests override only the fields that matter to them.
 */
const row = (fields: Partial<ReviewedDemerge>): ReviewedDemerge => ({
  id: 5,
  lift_id: 50,
  lift_code: 'L-50',
  active: false,
  add_flag: false,
  delete_flag: false,
  outstanding: null,
  current_outstanding: 0,
  accured: 0,
  inadvance: 0,
  adjustment_value: '',
  demerged_date: null,
  reason_for_demerge: null,
  reason: null,
  ...fields,
})

// The active row is left out of the changes and of the new ids, as its demerge is already
// complete. The row without an id is inserted with the contract's version plus one, here 2 + 1 =
// 3. Its entered "120" becomes the number 120, and its empty adjustment becomes 0.
test('separates new, changed and removed demerges when a review is saved', () => {
  const gone = row({ id: 4, lift_id: 40, active: true })
  const added = row({ id: undefined, lift_id: 60, add_flag: true, outstanding: '120' })
  const review = reviewChanges({ id: 9, version: 2 }, [gone, row({}), added])
  expect(review.changes).toMatchObject({
    insert_params: [
      { lift_id: 60, version: 3, active: false, accured: '0', outstanding: 120, adjustment: 0 },
    ],
    update_params: [{ id: 5, lift_id: 50, accured: 0 }],
    delete_params: 'no_set_found',
  })
  // Only inserted rows get a version; an updated row is sent without one.
  expect(review.changes.update_params[0]).not.toHaveProperty('version')
  expect(review.new_demerged_ids).toEqual([50, 60])

  // A stored row that is marked for deletion is sent by its id, 5. One that was added and deleted
  // in the same review was never stored, so it causes no request. Empty sets are sent as
  // "no_set_found" instead of an empty array.
  const nothing = reviewChanges({ id: 9, version: 2 }, [
    gone,
    row({ delete_flag: true }),
    { ...added, delete_flag: true },
  ])
  expect(nothing).toEqual({
    changes: { insert_params: 'no_set_found', update_params: 'no_set_found', delete_params: [5] },
    new_demerged_ids: [],
  })
})

test('removes two lifts from a contract after the request, the review and the approval', async () => {
  const backend = createBackend()
  // Looks the row up on each call, since the checks below follow it through several saves.
  const contract = () => backend.row('contract_details', { contract_no: 'CN-1201' })
  const { id, lift_ids } = contract() as { id: number; lift_ids: number[] }
  const codes = lift_ids.map((lift) => backend.row('lift', { id: lift }).lift_code)
  // The page and the dialog both have a "Save" button, so the click is limited to the dialog.
  const inDialog = (name: string) => new Person(document.querySelector('[role="dialog"]')!).click(name)
  const client = await openClient(`/Contract/Demerge/${id}`, { backend, as: 'manager' })
  await client.click(`Demerge ${codes[0]}`)
  await client.see('Reason For Demerge')
  await client.fill(`${codes[0]}, Demerge Date`, shownDate(today()))
  await client.choose(`${codes[0]}, Reason For Demerge`, 'Owner changed')
  await inDialog('Save')
  await client.see('Details (1)')
  const AMOUNTS = 'tapi/multipleInsert/Demerger'
  // The demerge and its amounts are saved by separate requests. Here the second one fails, which
  // leaves a demerge without amounts.
  client.fail('POST', AMOUNTS)
  await client.click('Save')
  await client.see('but its amounts are not saved')

  // A new client has none of the earlier entries, so the page must recognise the incomplete
  // demerge from the stored data alone.
  const later = await openClient(`/Contract/Demerge/${id}`, { backend, as: 'manager' })
  await later.see('is not complete')
  await later.click('Details (1)')
  await later.fill(`${codes[0]}, Demerge Date`, shownDate(today()))
  await later.choose(`${codes[0]}, Reason For Demerge`, 'Owner changed')
  await inDialog('Save')
  await later.missAfterwards('In Advance')
  // This time the amounts do reach the backend and only the answer is lost. The page shows the
  // same message as after a real failure.
  later.loseResponse('POST', AMOUNTS)
  await later.click('Save')
  await later.see('but its amounts are not saved')
  await later.click('Save')
  await later.at('/Contract')
  await later.see('The demerge is saved.')
  expect(later.text()).not.toContain('but its amounts are not saved')
  // The second "Save" found the stored amounts and did not post them again, which would have
  // created them twice.
  expect(later.sent('POST', AMOUNTS)).toHaveLength(1)
  expect(contract()).toMatchObject({ demerger_flag: true, new_demerged_ids: [lift_ids[0]] })

  await later.goTo(`/Contract/DemergeReview/${id}`)
  await later.see(codes[0] as string)
  await later.click('Edit')
  await later.click('Add lift')
  await later.choose(', Lift Code', codes[1] as string)
  await inDialog('Save')
  // The dialog refuses the added lift until its date and reason are entered.
  await later.see(`Enter the date and the reason for ${codes[1]}.`)
  await later.fill(`${codes[1]}, Demerge Date`, shownDate(today()))
  await later.choose(`${codes[1]}, Reason For Demerge`, 'Separate billing')
  await inDialog('Save')
  await later.see('Demerged details saved Successfully')
  // The success message can appear before the contract's list of lifts is updated, so this waits
  // for the row.
  await expect.poll(() => contract().new_demerged_ids).toEqual(lift_ids.slice(0, 2))
  // The amounts must be above zero in total, or the comparison with the stored row could succeed
  // with nothing calculated.
  const { D_accured: accured, D_inadvance: inadvance } = (await readStoredContract(id)).lift_dataset[1]!
  expect(Number(accured) + Number(inadvance)).toBeGreaterThan(0)
  expect(backend.row('demerger_details', { lift_id: lift_ids[1] })).toMatchObject({ accured, inadvance })
  await later.click('Send for Approval')
  await later.at('/Contract')
  await later.see('The demerge has been sent for approval.')

  const asha = await openClient('/approval_landing', { backend })
  await asha.goTo(`/Contract/View/${id}?demerger_flag=true`)
  await asha.see('In Advance')
  await asha.click('Approve')
  await asha.see('Status Updated Successfully')
  // The approval moves both lifts from the requested to the demerged ones and raises the
  // contract's version.
  expect(contract()).toMatchObject({ demerged_ids: lift_ids.slice(0, 2), new_demerged_ids: [], version: 2 })
})

test('lets the user choose lifts once a retry has loaded the approvers', async () => {
  const client = await openClient('/')
  const { id } = client.backend.row('contract_details', { contract_no: 'CN-1105' })
  // The failure is set after the start page has opened, so that it hits the request of the demerge
  // page.
  client.fail('GET', 'tapi/get_approval_list_asclevel')
  await client.goTo(`/Contract/Demerge/${id}`)
  await client.click('Try again')
  await client.click('Demerge L-409')
  await client.see('Reason For Demerge')
})

test('does not offer a demerge while approvers decide on a cancellation', async () => {
  const backend = createBackend()
  // The contract's status is still "Contract Approved", so the page has to go by the cancel flag.
  const { id } = backend.row('contract_details', { cancel_flag: true, status: 'Contract Approved' })
  const client = await openClient(`/Contract/Demerge/${id}`, { backend })
  await client.see('This contract is waiting to be cancelled.')
  expect(client.offers('Save')).toBe(false)
})

test('does not save or send an outdated review', async () => {
  const backend = createBackend()
  const { id } = backend.row('contract_details', { demerger_flag: true })
  const dialog = () => new Person(document.querySelector('[role="dialog"]')!)
  const client = await openClient(`/Contract/DemergeReview/${id}`, { backend })
  await client.click('Edit')
  await client.see('Keep in contract')
  const [row] = await readDemerges(id)
  const update_params = [{ id: row!.id, lift_id: row!.lift_id, adjustment: '777' }]
  // Changes the adjustment behind the open dialog, which still holds the old values. Saving them
  // would overwrite the 777.
  await $api.post('/multipleAction/Demerger', { update_params })
  await dialog().click('Save')
  await client.see('Someone else has changed this in the meantime.')
  await dialog().click('Cancel')

  await approvalOpener('Contract', await readApprovalLevels('Contract'), { keepsStatus: true })(id)
  const { new_demerged_ids: lift_ids } = backend.row('contract_details', { id })
  // Completes the demerge while the review page is open, so the lifts it would send no longer
  // match the contract.
  await $api.post('finish_demerge', { contract_id: id, lift_ids })
  await client.click('Send for Approval')
  await client.see('The lifts of this contract have changed in the meantime.')
  // The one request is the test's own from above; the page sent none.
  expect(client.sent('POST', 'tapi/finish_demerge')).toHaveLength(1)
})

test('keeps lifts in their contract if the response to the review was lost', async () => {
  const backend = createBackend()
  const { id, new_demerged_ids } = backend.row('contract_details', { demerger_flag: true })
  const client = await openClient(`/Contract/DemergeReview/${id}`, { backend })
  await client.click('Edit')
  const { lift_code } = backend.row('lift', { id: (new_demerged_ids as number[])[0] })
  await client.click(`Keep ${lift_code} in the contract`)
  const REVIEW = 'tapi/multipleAction/Demerger'
  // The backend carries out the review, but the page gets no answer and reports a failure. The
  // second "Save" has to notice that the changes are stored already.
  client.loseResponse('POST', REVIEW)
  const dialog = new Person(document.querySelector('[role="dialog"]')!)
  await dialog.click('Save')
  await client.see('The review was not saved.')
  await dialog.click('Save')
  await client.see('Demerged details saved Successfully')
  expect(client.sent('POST', REVIEW)).toHaveLength(1)
  // Only the lift that was kept has left the list: of lifts 7 and 8, keeping 7 leaves 8.
  expect(backend.row('contract_details', { id }).new_demerged_ids).toEqual(
    (new_demerged_ids as number[]).slice(1),
  )
})

test('sends a rejected demerge again as a demerge, not as a cancellation', async () => {
  const backend = createBackend()
  const contract = () => backend.row('contract_details', { demerger_flag: true })
  const { id, new_demerged_ids } = contract()
  const client = await openClient('/profile', { backend, as: 'manager' })
  // Empties the list of requested lifts but leaves the demerger flag set, as after a rejection.
  await $api.put(`contract_details/${id}`, { contract_details: { new_demerged_ids: [] } })
  await client.goTo(`/Contract/Demerge/${id}`)
  await client.see('Lifts of this contract are waiting to be demerged.')
  await client.goTo(`/Contract/DemergeReview/${id}`)
  await client.click('Send for Approval')
  await client.see('The demerge has been sent for approval.')
  // The ids were read before the list was emptied, so sending the demerge again must have restored
  // them.
  expect(contract().new_demerged_ids).toEqual(new_demerged_ids)
})

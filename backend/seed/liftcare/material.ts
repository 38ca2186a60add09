/*
 * Takes six requests for material through approval, each with two items, and carries some of them
 * on to a quotation and a contract. The ids of fully approved requests are collected in the first
 * loop and drive the second. Lifts with buildings, items, reasons, policies and users have to be
 * there first, and the approval rules are added before anything is sent.
 */
import type { Records } from '../../engine/records'
import { sendToApprovers } from '../approvals'
import { adder } from '../rows'

/** The number of approvals of each request for material. The last request was rejected. */
const REQUESTS = [0, 1, 2, 2, 2, 'refused'] as const

/** Adds requests for material in every stage, with quotations and a contract. */
export function seedMaterial(records: Records) {
  const add = adder(records)
  const [asha, vikram, imran] = ['asha@acme.co', 'vikram@acme.co', 'imran@acme.co'].map(
    (email) => records.where('users', { email })[0]!.id,
  ) as [number, number, number]
  // Builds one rule with a single approver. The flag mr_flag follows from the approval type, so it
  // is true for "Technical" and "Commercial" and false where no type is passed.
  const level = (transaction_type: string, user: number, mr_approval_type: string | null = null) => ({
    transaction_type,
    users_id: [user],
    condition_apply: 'OR',
    setting_type: 'NonMonetaryLevel',
    level: 'Level 1',
    mr_approval_type,
    mr_flag: mr_approval_type !== null,
  })
  add('approval_list', [
    level('MR', vikram, 'Technical'),
    level('MR', asha, 'Commercial'),
    level('MRQuotation', vikram),
    level('MRContract', vikram),
  ])
  // Only live lifts that already have a building qualify, so this has to run after the seed of
  // lifts. With no such lift, the first request would fail on lift.id.
  const lifts = records.where('lift', { status: 'Live' }).filter(({ building_id }) => building_id)
  const [worn, damaged] = records.all('reason_for_requirement').map(({ id }) => id)
  const [roller, lamp] = records.all('item')
  const [policy] = records.all('policy_type_mstr').map(({ id }) => id)
  // The billed flag decides reason, scope and suffix together: for request 7 the billed item is
  // 7-1 with flag 1 and the reason "Damaged by the customer", the other one 7-2 with flag 0 and
  // "Worn out".
  const line = (mr_id: number, item: typeof roller, billed: boolean) => ({
    mr_id,
    item_mstr_id: item?.id,
    spare_group_id: item?.spare_group_master_id,
    item_type_id: 1,
    quantity: 2,
    reason_for_requirement_id: billed ? damaged : worn,
    scope_bill_flag: Number(billed),
    mr_no: `${mr_id}-${billed ? 1 : 2}`,
  })

  const approved: number[] = []
  for (const [place, passed] of REQUESTS.entries()) {
    const lift = lifts[place % lifts.length]!
    const [id] = add('material_request', [
      {
        mr_type: place % 2 ? 'Repairs' : 'Replacement',
        policy_type: policy,
        lift_id: lift.id,
        lift_code: lift.lift_code,
        raise_flag: false,
        status: 'Just Created',
        created_by: imran,
      },
    ]) as [number]
    add('mr_items', [line(id, roller, true), line(id, lamp, false)])
    const decisions = [vikram, asha].map((user): [number, string] => [user, 'Approved'])
    const refused: typeof decisions = [[vikram, 'Rejected']]
    // The number cuts the list of approvals: 0 leaves the request untouched, 1 applies Vikram's
    // and 2 adds Asha's. "refused" swaps in a single rejection by Vikram.
    sendToApprovers(records, 'MR', id, imran, passed === 'refused' ? refused : decisions.slice(0, passed))
    // Collects the requests at places 2, 3 and 4. The third of them is left without a quotation,
    // as the loop below takes two.
    if (passed === 2) approved.push(id)
  }

  // The first two approved requests have a quotation, and the first one also has a contract.
  for (const [place, mr_id] of approved.slice(0, 2).entries()) {
    const [id] = add('mr_quotation', [
      { mr_id, version: 1, status: 'Quotation Created', total_amt: '900.00', created_by: imran },
    ]) as [number]
    // The number contains the row's own id, which is known only after the insert: id 7 becomes
    // MRQ-0007.
    records.update('mr_quotation', id, { quotation_no: `MRQ-${String(id).padStart(4, '0')}` })
    const [first] = records.holding('mr_items', 'mr_id', mr_id)
    // Quotes the first item of the request, the billed roller, and leaves out the lamp. The
    // amounts must fit together: 2 * 450 = 900, as in total_amt of the quotation.
    const [quoted] = add('mr_quotation_item', [
      {
        mr_quotation_id: id,
        mr_id,
        mr_item_id: first?.id,
        item_mstr_id: roller?.id,
        item_type: 1,
        reason_for_requirement_id: damaged,
        quantity: 2,
        discount_rate: 0,
        discount_per: 0,
        selling_price: 450,
        price_peritem: 450,
        total_price: 900,
        warranty: 1,
        version: 1,
      },
    ])
    sendToApprovers(records, 'MRQuotation', id, imran, place ? [] : [[vikram, 'Approved']])
    // The second quotation stops here without a decision. Only the first, which Vikram has
    // approved, gets a contract.
    if (place) continue
    const [contract] = add('mr_contract', [
      { mrq_id: id, status: 'Contract Created', total_amt: '900.00', created_by: imran },
    ]) as [number]
    add('mr_contract_items', [
      {
        mr_contract_id: contract,
        mrq_id: id,
        mrq_items_id: quoted,
        item_mstr_id: roller?.id,
        item_type: 1,
        quantity: 2,
        price_peritem: 450,
        total_price: 900,
        warranty: 1,
      },
    ])
    sendToApprovers(records, 'MRContract', contract, imran)
  }
}

/*
 * Creates two customers and gives them contracts in many states, each with lifts, periods,
 * payments and a log entry. The inner contract function does the common work; running contracts
 * also get live lifts and outstanding amounts, and decided passes some on to approvers.
 * Cancellation, merging, demerging and deposits then build on the returned ids. The three users
 * must already be stored, while a missing reason just leaves its link undefined.
 */
import { addDays, addMonths, toDay, toMoment } from '../../engine/dates'
import type { Records } from '../../engine/records'
import { CONTRACT } from '../../mechanisms/liftcare/agreements'
import { sendToApprovers } from '../approvals'
import { adder } from '../rows'
import { seedSets } from './agreements'
import { seedTowers } from './towers'

/**
 * seedBills looks for a contract with exactly 40 lifts, so change both together.
 */
const MANY = 40

/** Adds contracts in every state, including one to be cancelled and one that is about to lose lifts. */
export function seedContracts(records: Records) {
  const add = adder(records)
  const userOf = (name: string) => records.where('users', { email: `${name}@acme.co` })[0]!.id
  const [asha, vikram, created_by] = [userOf('asha'), userOf('vikram'), userOf('imran')]
  const today = toDay(records.now)
  // Two levels with one user each, stored before any contract is sent for approval: vikram at
  // level 1, asha at level 2.
  for (const [level, users_id] of [[vikram], [asha]].entries()) {
    const name = { transaction_type: 'Contract', level: `Level ${level + 1}`, condition_apply: 'OR' }
    add('approval_list', [{ ...name, users_id, setting_type: 'NonMonetaryLevel' }])
  }
  const terms_and_condition_ids = records
    .where('terms_and_conditions', { module: 'Contract' })
    .map(({ id }) => id)

  const owners = {
    private: seedTowers(records, created_by, {
      customername: 'Maple Residency',
      cust_code: 'C-1201',
      clienttype: 'Private',
      street: 'Maple Avenue',
      from: 500,
    }),
    government: seedTowers(records, created_by, {
      customername: 'City Records Office',
      cust_code: 'C-1301',
      clienttype: 'Government',
      street: 'Court Lane',
      from: 600,
    }),
  }
  // Raised before use, so the first contract is CN-1201.
  let number = 1200
  /** Adds a contract for two years that began four months ago, with its payments and outstanding amounts. */
  const contract = (status: string, count = 1, fields: object = {}, owner = owners.private, every?: 1) => {
    // This exact status decides about live lifts, the link from lift to contract and the
    // outstanding amounts; contracts in other states get none of these.
    const isRunning = status === 'Contract Approved'
    const lift_ids = Array.from({ length: count }, () => owner.next(isRunning ? 'Live' : 'Quotation Created'))
    const start = addMonths(today, -4)
    const [id] = add('contract_details', [
      {
        contract_no: `CN-${++number}`,
        customer_id: owner.customer_id,
        lift_ids,
        status,
        version: 1,
        terms_and_condition_ids,
        created_by,
        ...fields,
      },
    ]) as [number]
    // An undefined every falls back to the default of 3 months in seedSets.
    seedSets(records, CONTRACT, id, { lifts: lift_ids, start, prices: [36_000, 39_600], every })
    add('creation_log', [{ transaction_type: 'Contract', transaction_type_id: id, version: 1, created_by }])
    for (const lift of isRunning ? lift_ids : []) {
      records.update('lift', lift, { contract_id: id, amc_start_date: start })
      const common = { contract_id: id, lift_id: lift, received: '0', inadvance: '0', accured: '0' }
      // The first payment with 18% tax, as text: 36000 a year is 3000 a month or 3540 with tax,
      // and 9000 a quarter or 10620. It must follow the first price above.
      const scheduled = every ? '3540' : '10620'
      add('lift_outstanding', [
        { ...common, payment_date: start, old_outstanding: '0', scheduled, new_outstanding: scheduled },
      ])
    }
    return { id, lift_ids }
  }
  /** Sends a contract for approval, and applies the decisions one after the other. */
  const decided = ({ id }: { id: number }, ...decisions: string[]) => {
    // The first decision is signed by vikram and later ones by asha, in line with the approval
    // levels. Without decisions the contract is only sent.
    const signed = decisions.map((decision, place): [number, string] => [place ? asha : vikram, decision])
    sendToApprovers(records, 'Contract', id, created_by, signed)
  }

  contract('Contract Approved', MANY, {}, owners.private, 1)
  contract('Contract Approved', 2, {}, owners.government)
  contract('Contract Incomplete')
  decided(contract('Contract Generated', 2))
  decided(contract('Contract Generated'), 'Approved')
  decided(contract('Contract Generated', 1, { reason_for_rejection: 'Below our costs' }), 'Rejected')
  decided(contract('Contract Generated'), 'resubmitted')
  // Since the status isn't Contract Approved, the lift starts as Quotation Created and is set to
  // Cancelled separately.
  const ended = contract('Contract Cancelled', 1, { cancel_flag: true, cancellation_date: today })
  records.update('lift', ended.lift_ids[0], { status: 'Cancelled' })
  // Stored first because the merged and the renewed contract point to its id.
  const newer = contract('Contract Approved', 2)
  contract('Merged with O/S', 1, { new_contract_id: newer.id, merged_date: today })
  contract('Contract Renewed', 1, { new_contract_id: newer.id })
  contract('Closed')

  const [moved] = records.where('reason', { reason_type: 'Cancellation' })
  // Keeps the status Contract Approved, so its lifts are live with amounts outstanding, while
  // cancel_flag keeps seedBills from choosing it.
  const leaving = contract('Contract Approved', 2, {
    cancel_flag: true,
    reason_for_cancel: moved?.id,
    cancellation_date: today,
  })
  add(
    'cancellation_details',
    leaving.lift_ids.map((lift_id) => ({
      contract_id: leaving.id,
      lift_id,
      cancellation_date: today,
      accured: '0',
      inadvance: '1500',
      outstanding: '10620',
    })),
  )
  decided(leaving)

  const [separate] = records.where('reason', { reason_type: 'Demerger' })
  const shrinking = contract('Contract Approved', 4)
  // The first two of four lifts are to leave in ten days. They stay in lift_ids, and their
  // demerger rows are stored as not active.
  const new_demerged_ids = shrinking.lift_ids.slice(0, 2)
  records.update('contract_details', shrinking.id, {
    demerger_flag: true,
    demerger_date: today,
    new_demerged_ids,
  })
  add(
    'demerger_details',
    new_demerged_ids.map((lift_id) => ({
      contract_id: shrinking.id,
      lift_id,
      demerged_date: toDay(addDays(records.now, 10)),
      active: false,
      accured: '0',
      inadvance: '1500',
      outstanding: 10_620,
      adjustment: '1500',
      version: 2,
      reason_for_demerge: separate?.id,
    })),
  )

  seedDeposits(records, contract('Contract Approved', 1, {}, owners.government).id)
  // Four more lifts, two per customer, that are given to no contract here.
  for (const owner of [owners.government, owners.government, owners.private, owners.private])
    owner.next('Approved')
}

/** Adds an earnest money deposit that waits for a decision, and an approved security deposit. */
function seedDeposits(records: Records, contract_id: number) {
  const day = toDay(records.now)
  const due = toDay(addDays(records.now, 90))
  const [instrument] = records.all('instrument_type_mstr')
  const bank = records.where('global_mstr', { transaction_type: 'Bank' })[0]?.id
  // Both kinds of deposit share a table but fill their own columns, emd_ or sd_, and
  // deposit_type_flag tells them apart.
  const emd = {
    tender_fee: '500',
    tender_processing_fee: '250',
    emd_instrument_type_id: instrument?.id,
    emd_instrument_date: day,
    emd_instrument_no: '204411',
    emd_due_date: due,
    emd_amount: '25000',
    emd_bank_name_id: bank,
    emd_bank_acc_no: '004410221',
    deposit_type_flag: false,
  }
  const security = {
    sd_instrument_type_id: instrument?.id,
    sd_instrument_date: day,
    sd_instrument_no: '204412',
    sd_due_date: due,
    sd_amount: '60000',
    sd_bank_name_id: bank,
    sd_bank_acc_no: '004410221',
    deposit_type_flag: true,
  }
  // Order matters: place 0 is the earnest money, D-101 and still undecided; place 1 is the
  // security deposit, D-102 and approved.
  for (const [place, fields] of [emd, security].entries())
    records.insert('deposits', {
      contract_id,
      reference_no: `D-${101 + place}`,
      ...fields,
      status: place ? 'Deposit Approved' : 'Deposit Created',
      inserted_at: toMoment(records.now),
    })
}

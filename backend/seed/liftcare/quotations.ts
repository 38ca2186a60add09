/*
 * Adds one customer whose lifts are shared out among contracts and quotations. The contracts come
 * first, because a merger and a renewal quote their lifts. Two local helpers do the rest: quote
 * stores a quotation with its terms and price versions, and decided passes it to the approvers
 * with a list of decisions. Users, quotation terms and the data that the towers need must exist
 * before.
 */
import { addDays, startOfYearTo, toDay, toMoment } from '../../engine/dates'
import type { Records } from '../../engine/records'
import { CONTRACT, QUOTATION } from '../../mechanisms/liftcare/agreements'
import { sendToApprovers } from '../approvals'
import { adder } from '../rows'
import { seedSets } from './agreements'
import { seedTowers } from './towers'

/** The number of lifts without a contract, which is enough for a long quotation. */
const FREE = 12

/** Contracts for two lifts each, by the number of days until they end. */
const CONTRACTS = [150, 240, 25, 120, 200]

/** Adds a customer with quotations in every state, and with contracts that can be merged and renewed. */
export function seedQuotations(records: Records) {
  const add = adder(records)
  const userOf = (name: string) => records.where('users', { email: `${name}@acme.co` })[0]!.id
  const [asha, vikram, created_by] = [userOf('asha'), userOf('vikram'), userOf('imran')]
  const today = toDay(records.now)
  for (const [level, users_id] of [[vikram], [asha]].entries()) {
    const name = { transaction_type: 'Quotation', level: `Level ${level + 1}`, condition_apply: 'OR' }
    add('approval_list', [{ ...name, users_id, setting_type: 'NonMonetaryLevel' }])
  }

  const { customer_id, next } = seedTowers(records, created_by, {
    customername: 'Harbour Heights',
    cust_code: 'C-1101',
    clienttype: 'Private',
    street: 'Harbour Road',
    from: 400,
  })
  // Positions matter, since the first two contracts are merged below and the third is renewed. The
  // third ends in 25 days, the soonest of the five.
  const contracts = CONTRACTS.map((days, index) => {
    const lift_ids = [next('Live'), next('Live')]
    const last = toDay(addDays(records.now, days))
    const start = startOfYearTo(last)
    const [id] = add('contract_details', [
      { contract_no: `CN-${1101 + index}`, customer_id, lift_ids, status: 'Contract Approved', version: 1 },
    ]) as [number]
    seedSets(records, CONTRACT, id, { lifts: lift_ids, start, prices: [36_000] })
    const dates = { amc_start_date: start, amc_end_date: last }
    for (const lift of lift_ids) records.update('lift', lift, { contract_id: id, ...dates })
    return { id, lift_ids }
  })

  const terms = records.where('terms_and_conditions', { module: 'Quotation' })
  // Each inner list of versions holds the prices of one version, and its length becomes the
  // current version number. By default there is one version with the two prices 36,000 and 39,600.
  const quote = (status: string, lifts: number[], fields: object = {}, versions = [[36_000, 39_600]]) => {
    // Counted before the insert, so an empty table gives number 1. Deleting quotations between
    // calls could repeat a number.
    const number = records.all('quotation_details').length + 1
    const [id] = add('quotation_details', [
      {
        customer_id,
        lift_ids: lifts,
        status,
        created_by,
        version: versions.length,
        quotation_no: `KRV/C-1101/${today.slice(0, 4)}/${number}`,
        terms_and_condition_ids: terms.map((term) => term.id),
        ...fields,
      },
    ]) as [number]
    const named = terms.map((term) => ({ qid: id, term_id: term.id, term: term.term }))
    add('quotation_terms', named)
    // Every version keeps its own price sets and log entry. With three lists, version 1 is logged
    // for Imran and versions 2 and 3 for Vikram.
    for (const [index, prices] of versions.entries()) {
      const version = index + 1
      seedSets(records, QUOTATION, id, { lifts, start: today, prices, version })
      add('creation_log', [
        {
          transaction_type: 'Quotation',
          transaction_type_id: id,
          version,
          created_by: index ? vikram : created_by,
        },
      ])
    }
    return id
  }
  /** Sends a quotation for approval, and applies the decisions one after the other. */
  const decided = (id: number, ...decisions: string[]) => {
    // The place in the list picks the approver: Vikram signs the first decision and Asha any later
    // one. Without decisions the quotation is sent but stays undecided.
    const signed = decisions.map((decision, place): [number, string] => [place ? asha : vikram, decision])
    sendToApprovers(records, 'Quotation', id, created_by, signed)
  }
  const lift = () => next('Quotation Created')
  const [merged, alsoMerged, renewed] = contracts as [Contract, Contract, Contract]

  // Neither this incomplete quotation nor the cancelled one below is sent to the approvers.
  quote('Quotation Incomplete', [lift()])
  decided(quote('Quotation Generated', [lift(), lift()]))
  decided(quote('Quotation Generated', [lift()]), 'Approved')
  decided(quote('Quotation Generated', [lift()]), 'Approved', 'Approved')
  // Three versions of one quotation: the price rises from 30,000 to 33,000, and the last version
  // adds a second price of 36,000.
  const prices = [[30_000], [33_000], [33_000, 36_000]]
  decided(quote('Quotation Generated', [lift(), lift()], {}, prices), 'Approved', 'Approved')
  const on = toMoment(records.now)
  const rejected = { rejected_by: vikram, rejected_on: on, reason_for_rejection: 'Below our costs' }
  decided(quote('Quotation Generated', [next('Approved')], rejected), 'Rejected')
  const resubmitted = { resubmited_by: vikram, resubmitted_on: on }
  decided(quote('Quotation Generated', [lift()], resubmitted), 'resubmitted')
  const cancelled = {
    cancelled_by: asha,
    cancelled_on: on,
    reason_for_cancellation: 'The customer moves out',
  }
  quote('Quotation Cancelled', [next('Approved')], cancelled)
  const merger_contract_ids = [merged.id, alsoMerged.id]
  // Gives one adjustment for each lift of both contracts, four in all, and the merger quotation
  // takes its lifts from this same list so that the two can't differ.
  const lift_adjustments = [...merged.lift_ids, ...alsoMerged.lift_ids].map((lift_id) => ({
    lift_id,
    accured: null,
    inadvance: '3000',
    merged_date: today,
  }))
  const ofMerger = quote(
    'Quotation Generated',
    lift_adjustments.map(({ lift_id }) => lift_id),
    { merger_contract_ids, lift_adjustments },
  )
  decided(ofMerger, 'Approved', 'Approved')
  const ofRenewal = quote('Quotation Generated', renewed.lift_ids, { renewal_contract_ids: [renewed.id] })
  decided(ofRenewal, 'Approved', 'Approved')
  const [turned] = [next('Live')]
  // The quotation is made before the contract, which stores its id as quotation_detail_id. Both
  // cover the same lift and use the same two prices.
  const made = quote('Contract Created', [turned])
  const contract = { contract_no: 'CN-1199', customer_id, lift_ids: [turned], quotation_detail_id: made }
  const [id] = add('contract_details', [{ ...contract, status: 'Contract Approved', version: 1 }]) as [number]
  seedSets(records, CONTRACT, id, { lifts: [turned], start: today, prices: [36_000, 39_600] })
  records.update('lift', turned, { contract_id: id, amc_start_date: today })

  // The returned ids are dropped on purpose: the calls serve only to have these lifts, which stay
  // out of all quotations and contracts here.
  for (let count = 0; count < FREE; count++) next('Approved')
}

/**
 * What the contract loop returns for each entry: the id of the contract and its two lifts, which
 * merger and renewal reuse.
 */
interface Contract {
  id: number
  lift_ids: number[]
}

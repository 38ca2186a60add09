/*
 * Puts together the contents of a printed contract, as it stands now or as it was in an earlier
 * version. Both calls look the contract up through visibleRow and leave the rest to printOf, where
 * version 0 means the current state. Payment terms, lift periods and visits are read for that
 * version, and each lift then yields a price row and a detail row. The spare parts and the policy
 * names are found through the policy of each lift.
 */
import type { Call, Calls } from '../../engine/call'
import { presenter } from '../../engine/present'
import { visibleRow } from '../../engine/scope'
import type { Row } from '../../engine/table'
import { same, toId, toIds, words } from '../../engine/values'
import { CONTRACT, paymentsIn, policyOf, taxRateOf } from '../../mechanisms/liftcare/agreements'
import { liftsUnder } from '../../mechanisms/liftcare/contract-state'
import { inVersion } from '../../mechanisms/versions'
import { findTable } from '../../tables'
import { LIFT_NAMES } from './lifts'

/**
 * Works on a copy, so the shared lift table keeps its own names. Later spreads and keys win over
 * earlier ones of the same name.
 */
const lifts = {
  ...findTable('lift'),
  names: {
    ...findTable('lift').names,
    ...LIFT_NAMES,
    location_name: 'location',
    lift_type: 'lift_type_id',
    lift_category: 'lift_category_id',
  },
}

const ADDRESS = words('customername cust_code plotno streetsector landmark city_name pincode')

/** Returns the contents of a printed contract, with one row per lift for prices and one for details. */
function printOf(call: Call, contract: Row, version = 0) {
  const { records } = call
  const { terms } = paymentsIn(records, CONTRACT, contract.id, version)
  // Without a rate the tax is 0, and the total below equals the basic amount.
  const tax_percent = taxRateOf(records, terms) ?? 0
  const periods = inVersion(records, CONTRACT.periods, CONTRACT.owner, contract.id, version)
  const show = presenter(
    records,
    lifts,
    words(
      `lift_code block_name reference_type_value policy_name lift_make_name location_name lift_type lift_category`,
    ),
  )
  // Lifts that have left the contract still appear in its earlier versions.
  const isLatest = !version || version >= Number(contract.version ?? 1)
  // For a contract at version 2, the versions 0 and 2 list the lifts still under it, while version
  // 1 lists all it was made for.
  const lift_ids = isLatest ? liftsUnder(contract) : toIds(contract.lift_ids)
  // Each lift yields its two rows together, so both lists in the answer have the same lifts in the
  // same order. A lift without a record or without a period in this version appears in neither.
  const shown = lift_ids.flatMap((id) => {
    const lift = records.get('lift', id)
    const own = periods.filter(({ lift_id }) => same(lift_id, id))
    if (!lift || own.length === 0) return []
    // The print uses other names for some fields, so they are renamed here and below.
    const { lift_code, block_name: block_wing, reference_type_value: reference_value, ...more } = show(lift)
    const named = { lift_code, block_wing, reference_value }
    // A lift can have several periods, whose amounts add up to one price.
    const basic_amount = own.reduce((sum, row) => sum + Number(row.basic_value), 0)
    // With 18 percent tax, a basic amount of 1200 gives a total of 1416.
    const price = { basic_amount, tax_percent, total_amount: basic_amount * (1 + tax_percent / 100) }
    // Takes the start of the first period and the end of the last, which relies on the periods
    // being in order of time.
    const days = { start_date: own[0]?.start_date, end_date: own.at(-1)?.end_date }
    const { lift_make_name: liftmake, location_name: location, lift_type: lifttype, lift_category } = more
    return {
      price: { ...named, ...days, ...price, policy_name: more.policy_name },
      detail: { ...named, liftmake, location, lifttype, lift_category, ...partsOf(call, lift) },
    }
  })
  // The address comes from the customer's present record, for earlier versions too. Fields without
  // a value are sent as null.
  const customer = records.get('customer_dtl', contract.customer_id)
  return {
    data: shown.map(({ price }) => price),
    lift_details: shown.map(({ detail }) => detail),
    contract_details: {
      id: contract.id,
      contract_no: contract.contract_no,
      ...Object.fromEntries(ADDRESS.map((name) => [name, customer?.[name] ?? null])),
    },
    scopeofwork: servicesOf(call, contract, lift_ids, version),
  }
}

/** Returns the names of the spare parts that a lift's policy covers, and of those that it does not cover. */
function partsOf({ records }: Call, { id, drive_type_id, lift_category_id }: Row) {
  // A part is covered for a combination of policy, drive type and lift category, so two lifts with
  // one policy can have different lists.
  const policy = policyOf(records, id)
  const covered = new Set(
    records
      .holding('policy_spare', 'policy_id', policy)
      .filter((row) => same(row.drive_type_id, drive_type_id) && same(row.lift_category_id, lift_category_id))
      .map(({ spare_id }) => spare_id),
  )
  // Every active part lands in exactly one of the two lists, because the same test runs once with
  // true and once with false.
  const namesOf = (isCovered: boolean) =>
    records
      .where('spare_parts_master', { active: true })
      .filter((part) => covered.has(part.id) === isCovered)
      .map((part) => part.spare_parts_name)
      .join(', ')
  // An empty text becomes null, so a lift without covered parts sends null as its inclusion.
  return { inclusion: namesOf(true) || null, exclusion: namesOf(false) || null }
}

/** Returns the visits that a contract includes for these lifts in a version, each once. */
function servicesOf({ records }: Call, { id }: Row, lifts: readonly number[], version: number) {
  const services = inVersion(records, CONTRACT.visits, CONTRACT.owner, id, version)
    .filter(({ lift_id }) => lifts.includes(Number(lift_id)))
    .map(({ lift_id, visit_type_id, frequency_id }) => ({
      policy_name: records.get('policy_type_mstr', policyOf(records, lift_id))?.ptype ?? null,
      visit_type_name: records.get('ticket_category_mstr', visit_type_id)?.tcatg ?? null,
      frequency_name: records.get('schedule_visit_mstr', frequency_id)?.visit ?? null,
    }))
  // The JSON text serves as the key, since equal objects are still different keys to a Map. Two
  // lifts with the same policy, visit type and frequency give one line.
  return [...new Map(services.map((service) => [JSON.stringify(service), service])).values()]
}

export const contractPrintCalls: Calls = {
  'GET contract_pdf/:id': (call) => printOf(call, visibleRow(call, findTable(CONTRACT.head), call.path.id)),
  'GET contract_pdf_version': (call) => {
    const { query } = call
    query.passOver('view_screen')
    const contract = visibleRow(call, findTable(CONTRACT.head), query.one('id'))
    // Without a version in the query, the default of 0 in printOf applies and the current contract
    // is printed.
    return printOf(call, contract, toId(query.one('version')))
  },
}

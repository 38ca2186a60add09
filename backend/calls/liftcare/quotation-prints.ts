/*
 * Supplies the data for printed quotations: the buildings that a quotation covers, and its periods
 * with lift, customer, address and amounts. The two calls for the printed rows share one function,
 * which takes a version and, if wanted, a building whose address is used for all rows. Each call
 * first looks up the quotation among those visible to the caller, and what it prints follows from
 * that row.
 */
import type { Call, Calls } from '../../engine/call'
import { presenter } from '../../engine/present'
import { visibleRow } from '../../engine/scope'
import type { Row } from '../../engine/table'
import { same, toId, toIds, words } from '../../engine/values'
import { paymentsIn, QUOTATION, taxRateOf } from '../../mechanisms/liftcare/agreements'
import { inVersion } from '../../mechanisms/versions'
import { findTable } from '../../tables'
import { LIFT_NAMES } from './lifts'

const quotations = findTable(QUOTATION.head)
/**
 * LIFT_NAMES is spread last, so its entries win over names of the same key in the table.
 */
const lifts = { ...findTable('lift'), names: { ...findTable('lift').names, ...LIFT_NAMES } }

/** The printed fields of a lift. "a=b" sends the field b under the name a. */
const OF_LIFT = 'lift_code reference_value=reference_type_value block_wing=block_name policy_name'

/** Returns one row per lift and period, each with the details of the quotation, customer and building. */
function rowsOf(call: Call, quotation: Row, version = 0, addressed?: Row) {
  const { records } = call
  const customer = records.get('customer_dtl', quotation.customer_id)
  // The same version is used for the terms and, further down, for the periods, so that the tax
  // rate matches the amounts it is applied to.
  const { terms } = paymentsIn(records, QUOTATION, quotation.id, version)
  // Without terms or a rate the tax is 0, so the total equals the basic amount.
  const tax = taxRateOf(records, terms) ?? 0
  // "block_wing=block_name" becomes a pair, while "lift_code" gives only one part. Wherever the
  // pairs are read, the field then falls back to the name.
  const fields = words(OF_LIFT).map((word) => word.split('='))
  // Created once before the loop, as the fields to show are the same for every period.
  const show = presenter(
    records,
    lifts,
    fields.map(([name = '', field = name]) => field),
  )
  return inVersion(records, QUOTATION.periods, QUOTATION.owner, quotation.id, version).map((period) => {
    const lift = records.get('lift', period.lift_id)
    // A given building replaces that of each lift, and its contacts are used as well.
    const building = addressed ?? records.get('building', lift?.building_id)
    const contacts = records.holding('customercontact', 'building_id', building?.id)
    // Without a primary contact the first one is used, and without any contact the email and phone
    // stay undefined.
    const contact = contacts.find((one) => one.primary_contact) ?? contacts[0]
    // If the period's lift is not found, the lift fields below become null, but the row with its
    // amounts is still sent.
    const shown = lift && show(lift)
    const basic = Number(period.basic_value)
    // With a basic value of 1200 and a rate of 18 the tax is 216 and the total 1416. Nothing is
    // rounded here.
    const tax_amount = (basic * tax) / 100
    return {
      ...Object.fromEntries(fields.map(([name = '', field = name]) => [name, shown?.[field] ?? null])),
      start_date: period.start_date,
      end_date: period.end_date,
      basic_amount: basic,
      tax_amount,
      total_amount: basic + tax_amount,
      quotation_no: quotation.quotation_no,
      inserted_at: quotation.inserted_at,
      cust_name: customer?.customername,
      customer_code: customer?.cust_code,
      customer_plotno: customer?.plotno,
      customer_streetsector: customer?.streetsector,
      customer_landmark: customer?.landmark,
      customer_city_name: customer?.city_name,
      customer_pincode: customer?.pincode,
      plotno: building?.plotno,
      building_streetsector: building?.streetsector,
      landmark: building?.landmark,
      city_name: building?.city_name,
      location: records.get('location_mstr', lift?.location)?.location,
      lift_category: records.get('lift_category_mstr', lift?.lift_category_id)?.liftcatg,
      b_email: contact?.email,
      b_phone: contact?.contact,
    }
  })
}

/** The contents of printed quotations. */
export const quotationPrintCalls: Calls = {
  'GET quotation_pdf_building/:id': (call) => {
    const { records, path } = call
    const quotation = visibleRow(call, quotations, path.id)
    const customer = records.get('customer_dtl', quotation.customer_id)
    // Several lifts can stand in one building, so the ids repeat here. The set below reduces them
    // to one entry each, in the order of the lifts.
    const buildings = toIds(quotation.lift_ids).map((id) => toId(records.get('lift', id)?.building_id))
    return {
      data: [...new Set(buildings)].flatMap((id) => {
        const building = records.get('building', id)
        // An empty array makes flatMap leave the entry out, for example if a lift has no building.
        if (!building) return []
        const { plotno, streetsector, city_name, buildingname } = building
        return {
          cust_name: customer?.customername,
          cus_id: customer?.id,
          building_id: id,
          buildingname,
          plotno,
          streetsector,
          city_name,
        }
      }),
    }
  },
  'GET quotation_pdf/:id/:building_id/:transaction_type/:salutation_id': (call) => {
    const { records, path } = call
    const quotation = visibleRow(call, quotations, path.id)
    const building = records.get('building', path.building_id)
    // The building id comes from the address of the request. A building of another customer is not
    // printed, and the rows then show the building of each lift instead.
    const isTheirs = same(building?.customer_id, quotation.customer_id)
    const salutation = records.get('global_mstr', path.salutation_id)
    // The salutation is only sent if it belongs to the requested transaction type, otherwise the
    // answer holds null.
    const isOfType = same(salutation?.transaction_type, path.transaction_type)
    return {
      data: rowsOf(call, quotation, 0, isTheirs ? building : undefined),
      salutation_details: isOfType ? { id: salutation?.id, name: salutation?.name } : null,
    }
  },
  'GET quotation_pdf_version': (call) => {
    call.query.passOver('view_screen')
    const quotation = visibleRow(call, quotations, call.query.one('id'))
    return { data: rowsOf(call, quotation, toId(call.query.one('version'))) }
  },
}

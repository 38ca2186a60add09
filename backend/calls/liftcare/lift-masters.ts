/*
 * Binds the addresses for master data to ready-made handlers, mostly a duplicate check on one
 * table or a list of shared values. Addresses that differ only in form can point to the same
 * table. Customer designations are the exception: their two writes first look for a clash of names
 * and touch the table only if there is none.
 */
import type { Call, Calls } from '../../engine/call'
import type { Row } from '../../engine/table'
import { folded, same } from '../../engine/values'
import { check } from '../../mechanisms/check'
import { list } from '../../mechanisms/list'
import { addRow, changeRow } from '../../mechanisms/write'
import { findTable } from '../../tables'

/**
 * Both designation writes go through this one table definition, while the search for duplicates
 * reads the rows by table name.
 */
const designations = findTable('customer_designation')

/** Lists the values of one type in the table that many short lists share. */
const byType = list('global_mstr', { by: 'transaction_type', answers: 'name active' })

/** Master data for lifts, customers, contracts and payments. */
export const liftMasterCalls: Calls = {
  'GET get_bank_data': byType,
  'GET get_highway_landing_type_mstr': byType,
  'GET salutation_data_global': byType,

  'GET validate_global_mstr': check('global_mstr', { field: 'name', within: ['transaction_type'] }),
  'GET validate_global_mstr_id': check('global_mstr'),

  'GET validate_maindrive': check('maindrive_make_mstr'),
  'GET validate_motor': check('motor_make_mstr'),
  'GET validate_doordrive': check('doordrive_make_mstr'),
  'GET validate_doordrive_id': check('doordrive_make_mstr'),
  'GET validate_encoder_make': check('encoder_make_mstr'),
  'GET validate_model': check('encoder_model_mstr'),
  'GET validate_machgear': check('machgear_make_mstr'),
  'GET validate_inverter': check('inverter_make_mstr'),
  'GET validate_caroprtr': check('caroprtr_make_mstr'),
  'GET validate_landing': check('landing_display_mstr'),

  'GET validate_lift_make': check('lift_make_mstr'),
  'GET validate_lift_type': check('lift_type_mstr'),
  'GET validate_lift_catg': check('lift_category_mstr'),
  'GET validate_drive': check('drive_type_mstr'),
  'GET validate_drive_id': check('drive_type_mstr'),
  'GET validate_controller': check('controller_mstr'),
  'GET validate_call_function_type/:name': check('call_function_type'),
  'GET validate_call_function_type_edit/:name/:id': check('call_function_type'),
  'GET validate_operation_type/:name': check('operation_type'),
  'GET validate_machine_room_position_edit/:name/:id': check('machine_room_position'),

  'GET validate_client': check('client_type_mstr'),
  'GET validate_client_subtype': check('client_subtype_mstr'),
  'GET validate_customer': check('customer_group_mstr'),
  'GET customer_grade_validate/:name': check('customer_grade'),
  'GET validate_building': check('building_type_mstr'),
  'GET validate_building_type_id': check('building_type_mstr'),

  'GET validate_payment_term': check('payment_term_mstr'),
  'GET validate_payment': check('payment_type_mstr'),
  'GET validate_receipt_narrations': check('receipt_narrations'),
  'GET validate_receipt_narrations_id': check('receipt_narrations'),
  'GET validate_payment_received': check('payment_received'),
  'GET validate_payment_received_id': check('payment_received'),
  'GET validate_instrument': check('instrument_type_mstr'),
  'GET validate_renewal': check('renewal_type_mstr'),
  'GET validate_amc': check('amc_cancel_category_mstr'),
  'GET validate_amc_type': check('amc_type_mstr'),
  'GET validate_amc_type_id': check('amc_type_mstr'),
  'GET validate_refno': check('refno_type_mstr'),

  'POST customer_designation': (call) =>
    designationTaken(call) ?? { status: 1, data: addRow(call, designations, call.body) },
  'PUT customer_designation/:id': (call) =>
    designationTaken(call) ?? { status: 1, data: changeRow(call, designations, call.path.id, call.body) },
}

/** Returns an error if the name is taken, because the form does not check this before it saves. */
function designationTaken({ body, path, records }: Call) {
  // The fields can arrive wrapped in customer_designation or directly in the body, and both shapes
  // are accepted.
  const { name } = (body.customer_designation ?? body) as Row
  // A new designation has no id in its path, so a match with any stored row counts. On a change
  // the row's own id is left out, otherwise saving it under an unchanged name would be refused. If
  // row 4 is 'Manager', sending that name to id 4 passes, but sending it to id 7 is a clash.
  // Inactive rows are not filtered out here, so they hold on to their names as well.
  const taken = records
    .all('customer_designation')
    .some((row) => folded(row.name) === folded(name) && !same(row.id, path.id))
  // The callers join this result to their write with ??, so undefined is what lets the write run.
  // Returning any object, as for a clash, ends the call before anything is stored.
  return taken ? { status: 0, message: `Customer Designation '${name}' already exists` } : undefined
}

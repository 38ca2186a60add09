/*
 * Fills the lookup tables that other seeds refer to, mostly from one map of table names to
 * comma-separated names. General names share one table and are told apart by their transaction
 * type, and taxes are added last because their categories need the ids. It has to run before the
 * seeds of services, lifts and customers, which look these rows up by text or by position.
 */
import type { Records } from '../../engine/records'
import { adder, addNames } from '../rows'

/** Master data for lift maintenance that consists of names only. */
const NAMES: Record<string, string> = {
  lift_type_mstr: 'Passenger, Goods, Hospital',
  lift_make_mstr: 'Northstar, Meridian, Bluepeak',
  lift_category_mstr: 'Geared, Gearless, Hydraulic',
  drive_type_mstr: 'Traction, Hydraulic, Machine room less',
  controller_mstr: 'Relay, Microprocessor, Inverter',
  call_function_type: 'Simplex, Duplex, Group',
  operation_type: 'Automatic, Manual, Attendant',
  machine_room_position: 'Top, Bottom, Side',
  maindrive_make_mstr: 'Torque One, Kaveri Drives, Nilgiri Motion',
  motor_make_mstr: 'Kaveri Motors, Deccan Electric, Satpura',
  doordrive_make_mstr: 'Glide, Swiftdoor, Nandi',
  encoder_make_mstr: 'Pulse, Countwell, Rotasense',
  encoder_model_mstr: 'P-1024, P-2048, C-500',
  machgear_make_mstr: 'Deccan Gears, Satpura Gears, Worm and Wheel',
  inverter_make_mstr: 'Voltra, Nilgiri Power, Ganga Electronics',
  caroprtr_make_mstr: 'Panelcraft, Touchline, Nandi',
  landing_display_mstr: 'Dot matrix, Seven segment, Colour screen',
  client_type_mstr: 'Private, Government, Trust',
  client_subtype_mstr: 'Housing society, Office, Hospital',
  customer_group_mstr: 'Key accounts, Builders, Others',
  customer_grade: 'A, B, C',
  customer_designation: 'Secretary, Facility Manager, Owner',
  building_type_mstr: 'Residential, Commercial, Hospital',
  payment_term_mstr: 'In Advance, After Completion',
  payment_type_mstr: 'Advance, Arrears, On completion',
  receipt_mode_mstr: 'Cheque, Bank transfer, Cash',
  receipt_narrations: 'Against invoice, On account, Security deposit',
  renewal_type_mstr: 'Free, Free to paid, Paid',
  amc_type_mstr: 'Comprehensive, Semi comprehensive, Labour only',
  amc_cancel_category_mstr: 'Lift replaced, Price, Service',
  payment_received: 'Customer, Builder, Insurance',
  instrument_type_mstr: 'Cheque, Demand draft, Bank guarantee',
  refno_type_mstr: 'Job number, Serial number, Licence number',
  ticket_category_mstr: 'Breakdown, Preventive maintenance, Repair',
  pause_category: 'Material awaited, Access refused, Power off',
  schedule_visit_mstr: 'Monthly, Bi Monthly, Quarterly, Half Yearly, 270 Days',
  visit_schedule_mstr: 'First week, Second week, Last week',
  city_mstr: 'New Delhi, Jaipur, Lucknow',
  description_mstr: 'Oiling and cleaning, Rope check, Door adjustment',
}

export function seedLiftMasters(records: Records) {
  const add = adder(records)

  // The order and spelling of the names matter to other seeds. Ticket categories are unpacked as
  // breakdown, preventive and repair, and the second drive type is used as the hydraulic one.
  // "Passenger", "Northstar" and "Facility Manager" are searched by their exact text, and a
  // renamed one would leave the id undefined there without an error.
  addNames(records, NAMES)
  const general: Record<string, string> = {
    Bank: 'Bank of the Plains, Coastal Bank, Hill Bank',
    Highwaylandingtype: 'Same side, Opposite, Adjacent',
    Deduction: 'Tax at source, Penalty, Rounding',
    HSN: '998718, 995466, 843110',
    Salutation: 'Mr, Ms, Dr',
    Customercomment: 'Lift stopped, Door noise, Display off',
  }
  // Each key becomes the transaction_type of its names, so "Bank" marks three rows of global_mstr
  // and "HSN" three others in the same table.
  for (const [transaction_type, names] of Object.entries(general)) {
    addNames(records, { global_mstr: names }, { transaction_type })
  }

  const [goods, services] = add('tax_mstr', [
    { name: 'GST 12%', taxper: 12 },
    { name: 'GST 18%', taxper: 18 },
  ])
  // In this table taxper holds the id of a tax row, whereas in tax_mstr it holds the percentage.
  // Spare parts therefore point to the 12% row and maintenance to the 18% row.
  add('tax_category_mstr', [
    { taxcat: 'Spare parts', taxper: goods },
    { taxcat: 'Maintenance', taxper: services },
  ])
}

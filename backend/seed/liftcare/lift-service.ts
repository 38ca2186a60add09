/*
 * Adds what the service desk needs on top of the master data: ticket subcategories, escalation
 * rules, services, policy types with their visits, reasons, and terms for contracts and
 * quotations. Ids of existing rows are taken by position, so branches, designations, ticket
 * categories, visit schedules and descriptions must be seeded first and keep their order.
 */
import type { Records } from '../../engine/records'
import { adder, addNames, idsOf } from '../rows'

/** Adds services, the visits that policies include, reasons and terms. */
export function seedLiftService(records: Records) {
  const add = adder(records)
  const [delhi] = idsOf(records, 'branch')
  const [, , serviceManager, supervisor] = idsOf(records, 'designation')
  const [breakdown, preventive, repair] = idsOf(records, 'ticket_category_mstr')
  // The gap skips "Bi Monthly", the second schedule, so that the third one is read as quarterly.
  const [monthly, , quarterly] = idsOf(records, 'schedule_visit_mstr')

  add('ticket_subcategory_mstr', [
    { tsubcatg: 'Door stuck', ticket_category_id: breakdown },
    { tsubcatg: 'Rope change', ticket_category_id: repair },
  ])
  add('esclation_time_mstr', [
    {
      ticket_category_id: breakdown,
      designation_id: supervisor,
      accept: '00:15',
      sitevisit: '01:00',
      close: '04:00',
    },
  ])
  // The two bands meet at 75: the supervisor covers 50 to 75 and the service manager 75 to 100.
  add('esclation_per', [
    { branch_id: delhi, designation_id: supervisor, frpercent: '50', topercent: '75' },
    { branch_id: delhi, designation_id: serviceManager, frpercent: '75', topercent: '100' },
  ])
  const [oiling, ropes] = idsOf(records, 'description_mstr')
  add('service_mstr', [
    { service: 'Monthly service', service_code: 'MS1', description_id: oiling, average_time: '45 minutes' },
    { service: 'Rope check', service_code: 'RC1', description_id: ropes, average_time: '90 minutes' },
  ])

  // Other seeds choose policies by position, with the comprehensive one first. Warranty gets no
  // visits below.
  const [full, labour] = add('policy_type_mstr', [
    { ptype: 'Comprehensive', alias: 'COMP' },
    { ptype: 'Labour only', alias: 'LAB' },
    { ptype: 'Warranty', alias: 'WAR' },
  ])
  add('ticket_definition', [
    {
      policy_id: full,
      visit_type_id: preventive,
      frequency_ids: [monthly],
      mandatory_flag: true,
      amc_date_add: 10,
    },
    {
      policy_id: full,
      visit_type_id: repair,
      frequency_ids: [quarterly],
      mandatory_flag: false,
      amc_date_add: 30,
    },
    {
      policy_id: labour,
      visit_type_id: preventive,
      frequency_ids: [quarterly],
      mandatory_flag: true,
      amc_date_add: 0,
    },
  ])
  const reasons = {
    Cancellation: 'Customer moved out, Price too high, Lift replaced',
    Demerger: 'Owner changed, Separate billing',
    'Pause-Yet_to_Repair': 'Spare ordered, Quotation sent',
    'Pause-Shutdown': 'Building closed, Power off',
  }
  for (const [reason_type, texts] of Object.entries(reasons)) {
    addNames(records, { reason: texts }, { reason_type })
  }
  // The position gives the module number: Contract is 0 + 1 = 1 and Quotation is 2. The same three
  // texts are stored once for each module, so each has its own term ids.
  for (const [place, module] of ['Contract', 'Quotation'].entries()) {
    const texts = [`Payment within 30 days`, `Work on weekdays from 9 to 18`, `Taxes are extra`]
    const termIds = add(
      'terms_and_conditions',
      texts.map((term) => ({ term, module })),
    )
    // Pairs each new id with its text by index. The first two terms then go to the group
    // "General", and the third to "Taxes".
    const grouped = termIds.map((id, index) => ({ id, term: texts[index] }))
    add('terms_group', [
      { fms_module_list_id: place + 1, name: 'General', terms_and_conditions: grouped.slice(0, 2) },
      { fms_module_list_id: place + 1, name: 'Taxes', terms_and_conditions: grouped.slice(2) },
    ])
  }
}

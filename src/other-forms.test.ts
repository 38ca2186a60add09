/*
 * Checks that the application sends the same requests however the server words its answers. Each
 * entry of the table of saves is played once against the usual backend and once against each
 * altered one, and the recorded writes are compared after numbers and switches have become text.
 * Only the writes count, so a value that was read in another form must be brought back to one form
 * before it is sent. A separate test at the end covers pages whose list request is answered with
 * 404.
 */
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest'
import { createBackend, type Backend } from '../backend/backend'
import { typePeriods } from '../test/amc-periods'
import { openClient, type Client } from '../test/client'
import { withOtherForms, withoutEmptyLists } from '../test/other-forms'
import { Person } from '../test/person'
import { shownDate, today } from '@/kit/values/dates'

/**
 * One way through the application that ends in a write. `save` may resolve only when the page has
 * reacted to the last request, because the recorded writes are read right after it.
 */
interface Save {
  page: string
  as?: 'manager' | 'technician'
  save(client: Client): Promise<void>
}

/**
 * The keys complete the test title "saves %s alike". Each entry ends by waiting for an address, a
 * message or a text that goes away; without that wait, the list of writes could be read too early.
 */
const saves: Record<string, Save> = {
  'a master': {
    page: '/region',
    async save(client) {
      await client.click('Add region')
      await client.fill('Region', 'Far North')
      await client.click('Add')
      await client.at('/region')
    },
  },
  'a group of routes': {
    page: '/route_mstr/group',
    async save(client) {
      await client.choose('Branch', 'Delhi')
      await client.choose('Routes', 'Delhi 1', 'Delhi 2')
      await client.fill('Route Name', 'All of Delhi')
      await client.click('Save')
      await client.at('/route_mstr')
    },
  },
  'a question of a survey': {
    page: '/survey/questions/add/3/Assessment',
    async save(client) {
      await client.fill('Question', 'What did you miss?')
      await client.choose('Type', 'Text')
      await client.click('Save')
      await client.see('Question saved')
    },
  },
  'a lift': {
    page: '/lift_edit/1',
    async save(client) {
      // Changes one field only, so whatever else the page sends comes from the loaded lift and
      // shows whether its form was evened out.
      await client.fill('Speed', '2 m/s')
      await client.click('Save')
      await client.see('Lift updated successfully')
    },
  },
  'a new lift': {
    page: '/lift_add?customer=3&building=6&building_area=3',
    async save(client) {
      await client.choose('Block', 'A')
      await client.choose('Location', 'Malviya Nagar')
      await client.choose('Route', 'Jaipur 1')
      await client.choose('Reference Type', 'LO')
      await client.fill('Ref. Type Value', '777')
      await client.choose('Lift Category', 'Geared')
      await client.choose('Drive Type', 'Traction')
      await client.choose('Highway Landing Type', 'Opposite')
      await client.fill('Sales TCV', '1800000')
      // Fills three fields, such as "Material Delivery Date", with the same day.
      for (const event of ['Material Delivery', 'Customer Handover', 'Maintenance Takeover'])
        await client.fill(`${event} Date`, '01-03-2020')
      await client.click('Next')
      await client.see('Lift Created successfully')
    },
  },
  'a quotation': {
    page: '/Quotation/Create?customer_Id=1&lift_id=3,5',
    async save(client) {
      const year = { 'No of Years': '1', 'AMC Start Date': '01-04-2027', 'Basic Value': '12000' }
      // The periods have a save of their own. Its message has to appear before Next leads on to
      // the payment fields, so this entry records more than the final Submit.
      await (await typePeriods(client, year)).click('Save')
      await client.see('AMC saved successfully')
      await client.click('Next')
      await client.choose('Payment Frequency', 'Annual')
      await client.choose('Payment Term', 'In Advance')
      await client.choose('Tax %', '18')
      for (const step of ['Next', 'Next', 'Next', 'Submit']) await client.click(step)
      await client.at('/Quotation')
    },
  },
  'a contract': {
    page: '/Contract/FromQuotation/5',
    async save(client) {
      // Nothing is typed on the way, so the contract is built from the loaded quotation and the
      // defaults of the page. That makes this entry sensitive to the form of the answers.
      for (const step of ['Next', 'Next', 'Next', 'Next', 'Submit']) await client.click(step)
      await client.at('/Contract')
    },
  },
  'an approval': {
    page: '/lift',
    as: 'manager',
    async save(client) {
      await client.click('To Be Approved')
      await client.click('Approve L-901')
      // Waits for the form of the lift, as the plain "Approve" button below belongs to it and not
      // to the list.
      await client.see('Edit Lift - L-901')
      await client.click('Approve')
      await client.see('L-901 Approved Successfully')
    },
  },
  'a task': {
    page: '/show_list',
    as: 'manager',
    async save(client) {
      await client.click('Complete Walk through the workshop')
      // The first click names the task, this one confirms it. The task of a case in the next entry
      // is completed by its first click alone.
      await client.click('Complete')
      await client.see('Completed successfully!')
    },
  },
  'a task of a case': {
    page: '/show_list',
    as: 'manager',
    async save(client) {
      await client.click('Complete Hand over the keys')
      await client.see('was completed.')
    },
  },
  'a new case': {
    page: '/MainChecklist',
    async save(client) {
      await client.click('New case Handover of a new lift')
      await client.fill('Event Date', '24-12-2026')
      await client.fill('Particulars', 'New shop at the harbour')
      await client.click('SAVE')
      // The case is saved in two steps. "SAVE" leads to the assigned users, and "Save" may be
      // clicked only once they are shown.
      await client.see('Original Assigned Users')
      await client.click('Save')
      await client.see('Saved Successfully!')
    },
  },
  'a new task for someone': {
    page: '/MainChecklist',
    async save(client) {
      await client.click('Edit Lift service round')
      await client.fill('Task 1', 'Check all machine rooms')
      // Changes the text of one task and the assignee of another before a single save, so both
      // kinds of change are compared together.
      await client.click('Assign To Test the brakes')
      await client.choose('Assign to', 'Farah Khan')
      await client.click('Save')
      await client.see('Saved successfully!')
    },
  },
  'a ticket': {
    page: '/ticket/add',
    async save(client) {
      await client.choose('Service Category', 'Computers')
      await client.choose('Service', 'Forgotten password')
      await client.fill('Description', 'Locked out')
      await client.click('Save')
      await client.see('Ticket Saved Successfully')
    },
  },
  'an assigned ticket': {
    page: '/ticket/view/4',
    as: 'manager',
    async save(client) {
      await client.click('Assign')
      // Select All sends whole lists of ids, so their members are compared too, not just single
      // values.
      await client.choose('Department', 'Select All')
      await client.choose('User', 'Select All')
      await client.click('Submit')
      await client.see('Ticket Assigned Successfully')
    },
  },
  'a finished ticket': {
    page: '/ticket/view/10',
    as: 'manager',
    async save(client) {
      await client.click('Closed')
      await client.fill('Comments', 'First coat')
      await client.click('Submit')
      await client.see('Ticket Updated Successfully')
    },
  },
  'a service': {
    page: '/service/add',
    async save(client) {
      await client.fill('Service', 'Phone repair')
      await client.choose('Service Category', 'Computers')
      await client.click('Add')
      await client.at('/service')
    },
  },
  'an approval level': {
    page: '/approval_list/add',
    async save(client) {
      await client.choose('Transaction type', 'Customer')
      await client.choose('Approvers', 'Vikram')
      await client.click('Save')
      await client.see('Approval level saved')
    },
  },
  'an employee': {
    page: '/employee_mstr/edit/4',
    async save(client) {
      await client.fill('Last Name', 'Khan')
      await client.click('Save')
      await client.at('/employee')
    },
  },
  'the user account of an employee': {
    page: '/employee',
    async save(client) {
      await client.click('Next page')
      // Omkar is on the second page of the list. The search for the button is limited to his
      // surroundings, because "Add user" does not name an employee.
      await (await client.beside('Omkar')).click('Add user')
      await client.choose('Roles', 'Technician')
      await client.choose('Product', 'Lift care')
      await client.fill('Effective From', '05-02-2031')
      await client.click('Save')
      await client.see('added as a user!')
    },
  },
  'an assigned KPI': {
    page: '/employee_kpi',
    async save(client) {
      await client.choose('Department', 'Service')
      await client.click('Assign KPIs')
      await client.click('Arjun Mehta')
      await client.click('KPI-2 - Breakdowns')
      // The number is part of the label, so this click works only after the one employee and the
      // one KPI have been counted as one assignment.
      await client.click('Save (1)')
      await client.see('Assigned Successfully')
    },
  },
  'a target': {
    page: '/set_target_ViewLanding',
    async save(client) {
      await client.choose('Employee', 'Sanjay Patel')
      await client.click('Apply')
      // The button names the employee but not the KPI, so it is looked up beside the KPI that is
      // meant.
      await (await client.beside('KPI-14 - Overdue bills')).click('Edit Target Sanjay Patel')
      await client.fill('Sanjay Patel, KPI-14 - Overdue bills, Q2, Expected Change', '-20')
      await client.click('Save')
      // The first Save asks for the effective date, and this second one, beside that heading,
      // completes the target.
      await (await client.beside('Set Effective Date')).click('Save')
      await client.see('Target Assigned Successfully.')
    },
  },
  'a bill': {
    page: '/billing',
    async save(client) {
      await client.click('Raise Bill CN-1001')
      await client.choose('HSN', '998718')
      // Looks beside "Vendor No" to get the button of the opened bill rather than the one in the
      // list, whose label also begins with "Raise Bill".
      await (await client.beside('Vendor No')).click('Raise Bill')
      await client.see('Bill Raised Successfully')
    },
  },
  'a receipt': {
    page: '/receipt/add?cont_id=2&contract_no=CN-1002',
    async save(client) {
      // The allocation has to be on the page before the fields are filled, so that the receipt is
      // saved with the bills loaded.
      await client.see('Bill Allocation')
      await client.choose('Mode of Receipt', 'Cheque')
      await client.fill('Instrument No', '881204')
      await client.fill('Instrument Date', '20-12-2026')
      await client.fill('Amount', '15000')
      await client.choose('Payment Received', 'Customer')
      await client.choose('Bank Name', 'Hill Bank')
      await client.click('Save')
      await client.at('/receipt')
    },
  },
  'a new item': {
    page: '/item_mstr/add',
    async save(client) {
      await client.choose('Division', 'Doors')
      await client.choose('Section', 'Door sensors')
      await client.choose('Item Category', 'Electrical')
      await client.choose('Item Type', 'Single')
      await client.choose('Item Classification', 'Critical')
      await client.fill('Item Name', 'Door belt')
      await client.click('Save')
      await client.see('Item saved')
    },
  },
  'the approval of a receipt': {
    page: '/receipt/edit/4',
    async save(client) {
      await client.see('Bill Allocation')
      await client.click('Approve')
      await client.at('/receipt')
    },
  },
  'the approval of a bill': {
    page: '/billing?tab=raised_bill',
    as: 'manager',
    async save(client) {
      await client.click('Review')
      await (await client.beside('Vendor No')).click('Approve')
      await client.see('Bill Approved Successfully')
    },
  },
  'the receipt of a deposit': {
    page: '/receipt/add?cont_id=18&deposit_flag=1&deposit_id=2&deposit_amount=60000',
    async save(client) {
      // A deposit has no bill allocation to wait for here; its own heading shows that the contract
      // has been loaded. The amount of 20000 is a part of the 60000 in the address.
      await client.see('Deposit of contract')
      await client.choose('Mode of Receipt', 'Cheque')
      await client.fill('Instrument No', '881205')
      await client.fill('Instrument Date', '20-12-2026')
      await client.fill('Amount', '20000')
      await client.choose('Payment Received', 'Customer')
      await client.choose('Bank Name', 'Hill Bank')
      await client.click('Save')
      await client.at('/receipt')
    },
  },
  'a deposit': {
    page: '/deposits/add?cont_id=2',
    async save(client) {
      await client.fill('Amount', '5000')
      await client.click('Save')
      await client.at('/Contract')
    },
  },
  'a corrected contract': {
    page: '/Contract/Edit/10',
    async save(client) {
      // Saves the contract without a change, so the request repeats what was loaded. A number or
      // date left in the form of the server would show up at once.
      await client.click('Update')
      await client.at('/Contract')
    },
  },
  'a cancellation': {
    page: '/Contract/View/5?router_cancel_flag=1',
    async save(client) {
      await client.click('Cancel Contract')
      await client.choose('Reason for Cancellation', 'Price too high')
      // Both buttons are called "Cancel Contract". The first opens the question for a reason, and
      // the one beside that reason sends the cancellation.
      await (await client.beside('Reason for Cancellation')).click('Cancel Contract')
      await client.see('Status Updated Successfully')
    },
  },
  'a demerge': {
    page: '/Contract/Demerge/5',
    async save(client) {
      // Takes the code from the backend instead of fixing it here. The strict comparison needs
      // `rows` to hold numeric ids even if the answers carry them as text; with no match, the
      // destructuring throws.
      const { lift_code } = client.backend.rows('lift').find(({ contract_id }) => contract_id === 5)!
      await client.click(`Demerge ${lift_code}`)
      await client.see('Reason For Demerge')
      // Uses the stopped clock of the suite, so the usual run and the altered ones enter the same
      // day.
      await client.fill(`${lift_code}, Demerge Date`, shownDate(today()))
      await client.choose(`${lift_code}, Reason For Demerge`, 'Owner changed')
      // Two Save buttons are involved. This one, inside the dialog, only takes over the lift;
      // "Details (1)" confirms that, and the Save of the page then stores the demerge.
      await new Person(document.querySelector('[role="dialog"]')!).click('Save')
      await client.see('Details (1)')
      await client.click('Save')
      await client.at('/Contract')
    },
  },
  // This item has units. For one without any, a 404 would be an error, and its units would not be saved
  // again.
  'an item': {
    page: '/item_mstr/edit/20',
    async save(client) {
      await client.fill('Brand', 'Otto')
      await client.click('Save')
      await client.see('Item saved')
    },
  },
  'the approval of items': {
    page: '/item_mstr?tab_selections_name=to_approve',
    as: 'manager',
    async save(client) {
      // Waits for a row of the list, because selecting all rows of a list that is still loading
      // would select too few. "Approve (4)" then demands exactly four.
      await client.see('Reopened')
      await client.click('Select all rows')
      await client.click('Approve (4)')
      await client.see('Approved Successfully')
    },
  },
  'the end of work on a lift': {
    page: '/ticket_work',
    as: 'technician',
    async save(client) {
      await client.click('L-008')
      await client.click('RUNNING SUCCESSFULLY')
      await client.fill('Comment', 'Done')
      await client.click('submit')
      await client.click('Read the meters')
      await client.click('SUBMIT')
      // There is no message to wait for at the end of the work, so the text that goes away marks
      // it.
      await client.missAfterwards('Location_out')
    },
  },
  'a material request': {
    page: '/mr_landing',
    async save(client) {
      await client.click('Raise MR')
      await client.choose('Lift Code', 'L-006')
      await client.choose('Material Request Type', 'Repairs')
      await client.choose('Select Item', 'Door roller 40 mm')
      await client.fill('Quantity', '1')
      await client.choose('Reason for Requirement', 'Damaged by the customer')
      await client.click('add')
      await client.see('Material Request raised successfully')
    },
  },
}

/** Sent in the background, so their order varies: a way to load lists, and the update of a report. */
const BACKGROUND = /to_get_all_mstr_custom_route|update_sync_datas/

/**
 * Returns the requests of a save with all numbers and switches as text, because their form does not matter.
 */
async function requestsOf({ page, as, save }: Save, backend: Backend) {
  const client = await openClient(page, { as, backend, width: 1440 })
  await save(client)
  // Drops the background requests first, since their varying order would break the comparison. The
  // query becomes a string because an object such as URLSearchParams would turn into {} in JSON.
  const requests = client.writes
    .filter(({ address }) => !BACKGROUND.test(address))
    .map(({ query, ...request }) => ({ ...request, query: String(query) }))
  // Two empty lists would be equal, so a save that sends nothing has to fail here instead of
  // passing as alike.
  expect(requests).not.toEqual([])
  // Turns 5 into "5", true into "1" and false into "0", so 5 equals "5" and true equals 1. Null
  // and text stay as they are: null and "0" still count as different.
  const asText = (_: string, value: unknown) =>
    typeof value === 'number' || typeof value === 'boolean' ? String(Number(value)) : value
  // The second argument is called for each nested value too, so numbers deep inside a body are
  // converted as well. Fields that are undefined drop out on the way.
  return JSON.parse(JSON.stringify(requests), asText)
}

/**
 * Each function takes a fresh backend and returns one that answers in another form. The keys
 * complete the title "if %s".
 */
const forms: Record<string, (backend: Backend) => Backend> = {
  'days, numbers and switches have another form': withOtherForms,
  'null stands for an empty list': (backend) => withoutEmptyLists(backend, null),
  'a 404 stands for an empty list': (backend) => withoutEmptyLists(backend, 404),
}

describe.each(Object.entries(saves))('saves %s alike', (_, save) => {
  // Recorded once for each save and shared by the tests below, which only read it.
  let usual: object
  // Stops the clock, because some requests contain the current time. At noon, the date here is the same as at
  // the company.
  beforeAll(async () => {
    // Without fake timers, this replaces only the date. Timeouts go on running, which the waiting
    // in the saves relies on.
    vi.setSystemTime(new Date().setHours(12, 0, 0, 0))
    // Each run gets a new backend, because a save changes the rows. An approval, for example,
    // would find nothing left to approve the second time.
    usual = await requestsOf(save, createBackend())
  })
  afterAll(() => void vi.useRealTimers())

  test.each(Object.entries(forms))('if %s', async (_, inForm) => {
    // The requests must match in number and order as well as in content, since two arrays are
    // compared.
    expect(await requestsOf(save, inForm(createBackend()))).toEqual(usual)
  })
})

test.each([
  ['/users', 'GET getUser_by_pagination', 'No users yet'],
  ['/walkin/report', 'GET getwalkintransactions/filter', 'No sales lines yet'],
  ['/business_report', 'GET get_business_reports', 'No goals yet'],
  ['/item_mstr', 'POST items_mstr_by_universal_count', 'No items yet'],
])('shows an empty list on %s if the server answers %s with 404', async (page, request, empty) => {
  // Starts on another page, so that the failure is in place before the list is requested for the
  // first time.
  const client = await openClient('/welcome')
  // Splits "GET getUser_by_pagination" into the method and the address. One of the lists is read
  // with POST, so the method cannot be assumed.
  const [method, address] = request.split(' ') as [string, string]
  client.fail(method, `tapi/${address}`, 404)
  await client.goTo(page)
  await client.see(empty)
})

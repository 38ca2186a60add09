/*
 * Tests the customer form through simulated clients, from the first entry to approval, rejection
 * and later changes. Most tests fill the same customer, press a button and then compare the
 * messages on the page with the rows and requests of the backend. Clients that share one backend
 * play different users or later visits. Failures are set up before the click that meets them, and
 * results that arrive later are polled.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'
import { withOtherForms } from '../../../test/other-forms'
import { $api } from '@/frame/requests/http'

type Client = Awaited<ReturnType<typeof openClient>>

/**
 * Returns a list and not one row, so that comparing it with a list of one also proves that no
 * duplicate was created.
 */
const customersNamed = ({ backend }: Client, name: string) =>
  backend.rows('customer_dtl').filter(({ customername }) => customername === name)

/**
 * Fills in enough for the customer to be saved, but does not save. PAN is the only document number
 * given, and it is typed in small letters so that the capitals in the stored row come from the
 * form.
 */
async function fillCustomer(client: Client) {
  await client.fill('Customer Name', 'Hill View')
  await client.choose('Customer Group', 'Builders')
  await client.choose('Branch', 'Delhi')
  await client.choose('Customer Type', 'Private')
  await client.choose('Customer Sub Type', 'Office')
  await client.choose('Customer Grade', 'A')
  await client.fill('Street/Sector', 'Hill Road')
  await client.choose('Area', 'South Delhi')
  await client.choose('Country', 'India')
  await client.choose('State', 'Delhi')
  await client.choose('City', 'New Delhi')
  await client.fill('Pincode', '110001')
  await client.fill('PAN No', 'abcty1234d')
}

test('sends a new customer for approval: one approver approves, the next one rejects with a reason', async () => {
  const backend = createBackend()
  // Creates one approver for each level: place 0 makes user 2 "Level 1", and place 1 makes user 4
  // "Level 2". Both must exist before the form is opened, or the customer would be approved at
  // once.
  for (const [place, user] of [2, 4].entries())
    backend.insert('approval_list', {
      transaction_type: 'Customer',
      level: `Level ${place + 1}`,
      users_id: [user],
      condition_apply: 'OR',
      setting_type: 'NonMonetaryLevel',
      entity_id: 1,
    })
  const creator = await openClient('/lift_customer/add', { backend })
  await creator.click('Save')
  await creator.see('Please fill Required fields to create a customer')
  await creator.click('ok')
  await creator.see('Name is required')
  await fillCustomer(creator)
  // Even a completely filled step is not stored by "Save". It first has to go through "Next".
  await creator.click('Save')
  await creator.click('ok')
  await creator.see('Save the step "Customer" with "Next" first.')
  await creator.click('Next')
  // The row is read once below, without polling, so the test first waits for this request.
  await expect.poll(() => creator.sent('GET', 'tapi/update_customer_status/')).toHaveLength(1)
  const [customer] = customersNamed(creator, 'Hill View')
  expect(customer).toMatchObject({ status: 'Just Created', panno: 'ABCTY1234D', city_name: 'New Delhi' })

  const page = `/customer_view/${customer!.id}?approved_status=ToApprove`
  const first = await openClient(page, { backend, as: 'manager' })
  await first.see('Street/Sector')
  await first.fill('Street/Sector', 'Hill Road 2')
  await first.click('Approve')
  await first.see(`${String(customer!.cust_code)} Approved Successfully`)
  // The approver's correction of the street is saved with the approval, but the status stays as it
  // was because the second level has not decided yet.
  expect(customersNamed(first, 'Hill View')).toMatchObject([
    { status: 'Just Created', streetsector: 'Hill Road 2' },
  ])

  const early = await openClient(page, { backend, as: 'manager' })
  await early.see('Edit Customer')
  // Waits until the customer is loaded. Before that, a missing "Approve" would prove nothing about
  // an approver who has already decided.
  await expect.poll(() => early.valueOf('Customer Name')).toBe('Hill View')
  expect(early.offers('Approve')).toBe(false)

  const next = await openClient(page, { backend, as: 'technician' })
  await next.click('Reject')
  await next.fill('Please enter reason for Rejection', 'No such street')
  // Lets the first attempt to store the rejection fail. The second press has to complete it
  // without sending the approval update again, which the count of one below confirms.
  next.fail('PUT', `tapi/customer_dtl/${customer!.id}`)
  await (await next.beside('Confirmation!!!')).click('Reject')
  await next.see('Not saved')
  await (await next.beside('Confirmation!!!')).click('Reject')
  await next.see('Rejected Successfully')
  expect(next.sent('PUT', 'tapi/approval_process_multiple_update')).toHaveLength(1)
  expect(customersNamed(next, 'Hill View')).toMatchObject([
    { status: 'Customer Rejected', reason_for_rejection: 'No such street', rejected_by: 4 },
  ])

  // Continues as the user who created the customer. Sending it again must reopen the approval from
  // the first level, so at the end the manager, who had already approved once, can approve again.
  const again = await openClient('/lift_customer', { backend })
  await again.click('Rejected')
  await again.click('Edit Hill View')
  await again.see('Street/Sector')
  await again.fill('Street/Sector', 'Hill Road 3')
  await again.click('Send for approval')
  await again.see('The customer has been sent for approval.')
  expect(customersNamed(again, 'Hill View')).toMatchObject([
    { status: 'Just Created', streetsector: 'Hill Road 3' },
  ])
  const last = await openClient(page, { backend, as: 'manager' })
  await last.click('Approve')
  await last.see('Approved Successfully')
})

test('approves a customer immediately if there are no levels, but only after they have been loaded', async () => {
  // Starts on another page, so that the failure is in place before the form asks for the approval
  // levels.
  const client = await openClient('/welcome')
  client.fail('GET', 'tapi/get_approval_list_asclevel')
  await client.goTo('/lift_customer/add')
  await fillCustomer(client)
  await client.see('could not be loaded')
  // Without the levels the form cannot tell "no approvers" from "not loaded". Offering "Next" here
  // could approve a customer who needs a decision.
  expect(client.offers('Next')).toBe(false)
  await client.click('Try again')
  await expect.poll(() => client.offers('Next')).toBe(true)
  await client.click('Next')
  await expect
    .poll(() => customersNamed(client, 'Hill View'))
    .toMatchObject([{ status: 'Approved', approved_by: 1, billingname: 'Hill View' }])
  // With no levels there is no one to ask, so no approval rows may be created.
  expect(client.sent('POST', 'tapi/approval_process__multiple_insert')).toEqual([])

  // New buildings start with the address of the customer.
  await client.fill('Building Name', 'Hill Tower')
  expect(await client.valueOf('Street/Sector')).toBe('Hill Road')
  await client.choose('Type of Building', 'Residential')
  await client.click('Add')
  await client.see('Building Added Successfully')
  await client.click('ok')
  const [customer] = customersNamed(client, 'Hill View')
  // The test never enters an owner; the building takes the customer's name.
  expect(client.backend.rows('building')).toContainEqual(
    expect.objectContaining({ customer_id: customer!.id, buildingname: 'Hill Tower', ownedby: 'Hill View' }),
  )
  expect(client.offers('Contacts')).toBe(true)

  // "Save" only leaves the page, so it says how to save what is still open.
  await client.fill('Building Name', 'Hill Gate')
  await client.click('Save')
  await client.click('Stay')
  await client.see('Save the building or contact with "Add" or "Update" first.')
  // Clears the unfinished building, so that the next warning can only come from the customer step.
  await client.click('Reset')
  await client.click('Customer')
  await client.fill('Land Mark', 'Mill')
  await client.click('Save')
  await client.click('Stay')
  await client.see('Save the step "Customer" with "Next" first.')
  await client.click('Next')
  await expect.poll(() => customersNamed(client, 'Hill View')).toMatchObject([{ landmark: 'Mill' }])
  await client.click('Save')
  await client.see('Customer Added successfully')
  await client.at('/lift_customer')
})

// Combines two failures in one save: the customer is stored but its response is lost, and the file
// is not uploaded. The correction that follows has to reach the stored customer instead of
// creating a second one.
test('creates one customer after a lost response and a correction, and can retry a failed upload', async () => {
  const client = await openClient('/lift_customer/add')
  await fillCustomer(client)
  await client.fill('GST No', '07ABCDE1234F1Z5')
  await client.attach('PAN Card', new File(['a'], 'pan card.pdf'))
  client.fail('POST', 'api/image_upload_base_object')
  // Unlike a failed request, this one reaches the backend, so the row exists although the form has
  // had no answer.
  client.cutOff('POST', 'tapi/customer_dtl')
  await client.click('Next')
  await client.see('This may not have been saved')
  client.reconnect()
  await client.see('The file pan card.pdf was not saved.')
  await client.click('Try again')
  await client.fill('Street/Sector', 'Hill Road 2')
  // The number already belongs to the customer whose response was lost.
  await client.fill('GST No', '')
  await client.fill('GST No', '07ABCDE1234F1Z5')
  // The single check is from the first entry. Typing the same number again must not start another,
  // which would find the customer itself as the owner.
  expect(client.sent('GET', 'tapi/check_cust_document')).toHaveLength(1)
  await client.click('Next')
  await expect
    .poll(() => customersNamed(client, 'Hill View'))
    .toMatchObject([{ streetsector: 'Hill Road 2' }])
  // The new street is therefore sent as a change to the existing row.
  expect(client.sent('POST', 'tapi/customer_dtl')).toHaveLength(1)
  // Only uploads with a creator are compared. There must be exactly one, and the customer must
  // refer to it by name.
  expect(client.backend.rows('uploads').filter(({ created_by }) => created_by)).toMatchObject([
    { name: customersNamed(client, 'Hill View')[0]!.pan_card },
  ])
})

test('saves no customer before the check of its GST number has ended', async () => {
  const backend = createBackend()
  // Keeps the original handler before it is replaced below; calling `backend.handle` from inside
  // the replacement would never end.
  const { handle } = backend
  let answer = () => {}
  // The function passed to a promise runs immediately, so `answer` already releases the check when
  // the test calls it. The empty function above only gives the variable a first value.
  const checking = new Promise<void>((end) => (answer = end))
  backend.handle = async (request) => {
    // Holds back just this check. Other requests are answered as usual, so the form can load and
    // be filled.
    if (request.url.includes('check_cust_document')) await checking
    return handle(request)
  }
  const client = await openClient('/lift_customer/add', { backend })
  await fillCustomer(client)
  // Uses a number that is already taken, so that the delayed answer has to stop the save that was
  // requested before it.
  await client.fill('GST No', String(backend.rows('customer_dtl')[0]!.gstno))
  await client.click('Next')
  answer()
  await client.see('This number belongs to')
  expect(client.sent('POST', 'tapi/customer_dtl')).toEqual([])
})

test("corrects the billing name and the addressee with the customer's name", async () => {
  const client = await openClient('/lift_customer/add')
  await fillCustomer(client)
  // The name is misspelt on purpose and corrected in two rounds. The billing name was never typed,
  // so it has to follow each time.
  await client.fill('Customer Name', 'Hil View')
  await client.click('Next')
  await expect.poll(() => customersNamed(client, 'Hil View')).toMatchObject([{ billingname: 'Hil View' }])
  await client.click('Customer')
  await client.fill('Customer Name', 'Hill Vew')
  await client.click('Next')
  await expect.poll(() => customersNamed(client, 'Hill Vew')).toMatchObject([{ billingname: 'Hill Vew' }])

  await client.click('Customer')
  // An emptied billing name must be filled again from the corrected name, and the addressee must
  // change from "Hill Vew" along with it.
  await client.fill('Billing Name', '')
  expect(await client.valueOf('Address To')).toBe('Hill Vew')
  await client.fill('Customer Name', 'Hill View')
  await client.click('Next')
  const names = { billingname: 'Hill View', addressto: 'Hill View' }
  await expect.poll(() => customersNamed(client, 'Hill View')).toMatchObject([names])
})

test('saves a customer whose imported numbers have no spaces or capitals, and leaves them as they are', async () => {
  const client = await openClient('/welcome')
  const [first] = client.backend.rows('customer_dtl')
  const numbers = { aadhaarno: '234567890123', gstno: '07abcde1234f1z5' }
  // The copied id is cleared so that the new row does not share it with the first customer. The
  // numbers are stored without the spaces and capitals that the form uses.
  const { id } = client.backend.insert('customer_dtl', { ...first, id: undefined, ...numbers })
  await client.goTo(`/customer_view/${id}?mode=edit`)
  await expect.poll(() => client.valueOf('Aadhaar No')).toBe('2345 6789 0123')
  await client.fill('Land Mark', 'Mill')
  // Removes the last character and types it again. The result differs from the stored number only
  // in capitals, so it must count as unchanged: no check is sent, and the small letters stay in
  // the row.
  await client.fill('GST No', '07ABCDE1234F1Z')
  await client.fill('GST No', '07ABCDE1234F1Z5')
  await client.click('Next')
  await expect
    .poll(() => client.backend.row('customer_dtl', { id }))
    .toMatchObject({ ...numbers, landmark: 'Mill' })
  expect(client.sent('GET', 'tapi/check_cust_document')).toEqual([])
})

test('rejects a customer without a number or document, or with the GST number of another customer', async () => {
  const client = await openClient('/lift_customer/add', { backend: withOtherForms(createBackend()) })
  await fillCustomer(client)
  // Takes away the only document number that was filled in.
  await client.fill('PAN No', '')
  await client.click('Next')
  await client.see('Please fill atleast one of the documents')
  await client.click('ok')

  const [other] = client.backend.rows('customer_dtl')
  // A number of 14 characters is one short of the required 15, so it is refused for its length
  // before its owner matters.
  await client.fill('GST No', String(other!.gstno).slice(0, 14))
  await client.see('Invalid GST Number')
  await client.click('Next')
  await client.see('Length should be 15 digits')
  await client.fill('GST No', String(other!.gstno))
  await client.see('This number belongs to')
  // A number in use withdraws "Next" altogether, and clearing the field brings it back. PAN is
  // still empty, so the button does not depend on the rule about documents.
  expect(client.offers('Next')).toBe(false)
  await client.fill('GST No', '')
  expect(client.offers('Next')).toBe(true)
  expect(client.sent('POST', 'tapi/customer_dtl')).toEqual([])
})

test('keeps what a colleague changes between two saves, and reports what both have changed', async () => {
  const client = await openClient('/welcome')
  const { id } = client.backend.rows('customer_dtl')[0]!
  // Reads the row anew on each call, as polling needs.
  const stored = () => client.backend.rows('customer_dtl').find((one) => one.id === id)
  // Goes back to the first step before each change, because "Next" has left it.
  const saveAgain = async (field: string, text: string) => {
    await client.click('Customer')
    await client.fill(field, text)
    await client.click('Next')
  }
  await client.goTo(`/customer_view/${id}?mode=edit`)
  await client.see('Customer Name')
  await client.fill('Plot No', '5')
  await client.click('Next')
  await expect.poll(stored).toMatchObject({ plotno: '5' })

  // Plays the colleague by writing past the open form, which still shows plot 5. Saving only the
  // landmark must then leave plot 6 alone.
  await $api.put(`customer_dtl/${id}`, { customer_dtl: { plotno: '6' } })
  await saveAgain('Land Mark', 'Mill')
  await expect.poll(stored).toMatchObject({ plotno: '6', landmark: 'Mill' })
  // Now both sides have changed the same field, from 5 to 6 and to 7. The save must stop with a
  // message and keep the colleague's value.
  await saveAgain('Plot No', '7')
  await client.see('Someone else has changed the address in the meantime.')
  expect(stored()).toMatchObject({ plotno: '6' })
})

test('saves the first step with "Update" from any step, or opens it if a field is invalid', async () => {
  const client = await openClient('/welcome')
  const { id } = client.backend.rows('customer_dtl')[0]!
  await client.goTo(`/customer_view/${id}?mode=edit`)
  await client.see('Customer Name')
  await client.fill('Land Mark', 'Mill')
  // Leaves a required field empty and moves to another step, so that "Update" has to bring the
  // user back to the error.
  await client.fill('Pincode', '')
  await client.click('Contacts')
  await client.see('Select Buildings')
  // Confirms that the first step is out of sight. The second "Update" below then saves its values
  // from here.
  expect(client.reads('Land Mark')).toBe(false)
  await client.click('Update')
  await client.see('pincode is required')
  await client.fill('Pincode', '110099')
  await client.click('Contacts')
  await client.click('Update')
  await client.see('Customer Updated successfully')
  await client.at('/lift_customer')
  expect(client.backend.row('customer_dtl', { id })).toMatchObject({ landmark: 'Mill', pincode: '110099' })
})

test('corrects the address of a building that is being entered', async () => {
  const client = await openClient('/welcome')
  const { id } = client.backend.rows('customer_dtl')[0]!
  await client.goTo(`/customer_view/${id}?mode=edit`)
  await client.see('Customer Name')
  await client.click('Building')
  // The building is only typed, not added. Correcting the customer's pincode must reach its
  // address without losing the name already entered.
  await client.fill('Building Name', 'Hill Tower')
  await client.click('Customer')
  await client.fill('Pincode', '110099')
  await client.click('Next')
  await client.see('Building Name')
  expect(await client.valueOf('Pincode')).toBe('110099')
  expect(await client.valueOf('Building Name')).toBe('Hill Tower')
  // "Next" does not pass over a building that has been started but not added.
  await client.click('Next')
  await client.see('The building that you have filled in is not saved yet.')
})

test('saves a new customer, and changes it later, with the calls that every server supports', async () => {
  // Uses a backend without proposals, where creating and changing a customer still have to work.
  const client = await openClient('/lift_customer/add', { backend: createBackend({ withProposals: false }) })
  await fillCustomer(client)
  await client.click('Next')
  await expect.poll(() => customersNamed(client, 'Hill View')).toMatchObject([{ status: 'Approved' }])
  const [{ id }] = customersNamed(client, 'Hill View') as [{ id: number }]
  await client.goTo(`/customer_view/${id}?approved_status=ToApprove`)
  await expect.poll(() => client.valueOf('Customer Name')).toBe('Hill View')
  // The address asks for an approval, but the customer is already approved, so there is nothing to
  // decide.
  expect(client.offers('Approve')).toBe(false)
  await client.fill('Land Mark', 'Mill')
  await client.click('Next')
  await expect.poll(() => customersNamed(client, 'Hill View')).toMatchObject([{ landmark: 'Mill' }])
})

test('names the customer that has the same name as a new one, but not the new one itself', async () => {
  const client = await openClient('/lift_customer/add')
  const [other] = client.backend.rows('customer_dtl')
  // Adds a space in front and uses capitals, so the names match only if both differences are
  // ignored.
  await client.fill('Customer Name', ` ${String(other!.customername).toUpperCase()}`)
  await client.see(`${String(other!.cust_code)} has the same name`)
  await fillCustomer(client)
  await client.click('Next')
  await client.see('Building Name')
  await client.click('Customer')
  // Waits for the step to be shown again, since the warning would also be absent before that. By
  // now the new customer is stored under this name and must not be reported as its own double.
  await client.see('Customer Name')
  expect(client.reads('has the same name')).toBe(false)
})

test('does not mistake an older customer with the same name and PAN for the one whose response was lost', async () => {
  const client = await openClient('/lift_customer/add')
  // Matches the new customer in name, PAN and creator, and differs in the street. That is close
  // enough to be found when the form looks for a customer whose response was lost.
  const older = { customername: 'Hill View', panno: 'ABCTY1234D', created_by: 1, status: 'Approved' }
  client.backend.insert('customer_dtl', { ...older, streetsector: 'Old Road', entity_id: 1 })
  await fillCustomer(client)
  // This request fails without storing anything. The form must report the similar record instead
  // of taking it over, so the old street remains and no second row appears.
  client.fail('POST', 'tapi/customer_dtl')
  await client.click('Next')
  await client.see('there is a record like this one')
  expect(customersNamed(client, 'Hill View')).toMatchObject([{ streetsector: 'Old Road' }])
})

// Runs once for each of the two spellings of the rejected status, which have to behave alike.
test.each(['Customer Rejected', 'REJECTED'])(
  'asks before sending a "%s" customer for approval if another one now has its GST number',
  async (status) => {
    const client = await openClient('/welcome')
    const [other] = client.backend.rows('customer_dtl')
    // Gives the rejected customer the number of an existing one directly in the backend, since the
    // form would refuse it.
    const { id } = client.backend.insert('customer_dtl', {
      customername: 'Hill View',
      cust_code: 'C-9',
      status,
      gstno: other!.gstno,
      active: true,
      entity_id: other!.entity_id,
    })
    await client.goTo(`/customer_view/${id}?mode=edit`)
    await client.see('Edit Customer - C-9')
    await client.click('Send for approval')
    await client.see(`This number belongs to ${String(other!.customername)}`)
    // Cancelling must leave the status exactly as it was, in its own spelling.
    await client.click('Cancel')
    expect(customersNamed(client, 'Hill View')).toMatchObject([{ status }])
  },
)

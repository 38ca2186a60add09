/*
 * Edits, approves, moves and copies existing lifts, and checks that saving changes only what the
 * user changed. A typical test prepares rows in the backend, opens the page, lets a colleague or
 * the server interfere, saves, and reads the rows again. `withChangedResponse` alters what the
 * page is told while the stored rows stay intact, which shows whether missing data is wrongly
 * written back as empty. The order matters: rows needed on opening come before the page is
 * visited, and changes by others after it.
 */
import { expect, test, vi } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { $api } from '@/frame/requests/http'
import { openClient } from '../../../test/client'
import { eachRow, withChangedResponse } from '../../../test/changed-response'
import { withOtherForms, withoutEmptyLists } from '../../../test/other-forms'

type Client = Awaited<ReturnType<typeof openClient>>

/**
 * Needs only the backend, so it also works before a client is open. Call it again after saving to
 * read the current row.
 */
const liftCalled = ({ backend }: Pick<Client, 'backend'>, code: string) =>
  backend.row('lift', { lift_code: code })

test('lets one approver correct and approve a lift, and the next one reject it', async () => {
  const backend = withOtherForms(createBackend())
  const { id } = liftCalled({ backend }, 'L-901')
  const page = `/lift_edit/${id}?approve_flag=true`
  const first = await openClient('/lift', { backend, as: 'manager' })
  // A copied lift may have lacked this from the start.
  await $api.put(`lift/${id}`, { lift: { sales_tcv: null } })
  await first.click('To Be Approved')
  await first.click('Approve L-901')
  await first.see('Edit Lift - L-901')
  // Changes two tabs without saving either. "Approve" has to store both the speed and the remark,
  // not just the new status.
  await first.fill('Speed', '2 m/s')
  await first.click('Job History')
  await first.fill('Remarks on the cabin', 'Mirror broken')
  await first.click('Approve')
  await first.see('L-901 Approved Successfully')
  expect(liftCalled({ backend }, 'L-901').speed).toBe('2 m/s')
  await first.at('/lift')
  // The approver returns to the same tab of the list.
  await expect.poll(() => first.sent('GET', 'tapi/get_lift_to_be_approve_dataset')).toHaveLength(2)
  // Polls because the answers may be stored after the page has already returned to the list. Other
  // answers of the lift are allowed beside this one.
  await expect
    .poll(() => backend.rows('lift_job_history'))
    .toMatchObject(
      expect.arrayContaining([expect.objectContaining({ lift_id: id, value_text: 'Mirror broken' })]),
    )

  const next = await openClient(page, { backend })
  await next.click('Reject')
  await next.fill('Please enter reason for Rejection', 'Wrong lift')
  // The page and the question share button names, so `beside` picks the buttons that belong to the
  // question.
  await (await next.beside('Confirmation!!!')).click('Cancel')
  await next.missAfterwards('Confirmation!!!')
  await next.click('Reject')
  // A cancelled rejection must not leave its reason behind, or "Wrong lift" could be sent with a
  // later one.
  expect(await next.valueOf('Please enter reason for Rejection')).toBe('')
  await next.fill('Please enter reason for Rejection', 'No licence')
  await (await next.beside('Confirmation!!!')).click('Reject')
  await next.see('L-901 Rejected Successfully')
  expect(liftCalled(next, 'L-901')).toMatchObject({
    status: 'Lift Rejected',
    reason_for_rejection: 'No licence',
  })

  // The address still asks for approval, but the lift has been rejected by now. The status of the
  // lift decides whether "Approve" is offered, not the flag in the address.
  const late = await openClient(page, { backend })
  await late.see('Edit Lift - L-901')
  expect(late.offers('Approve')).toBe(false)
})

test('warns approvers if the policy type of a lift is still missing', async () => {
  // Only the response lacks the scope of work. The warning has to disappear as soon as a policy
  // type is chosen, before anything is saved.
  const without = eachRow((lift) => ({ ...lift, scope_of_work: null }))
  const backend = withChangedResponse(createBackend(), 'getLiftEditData', without)
  const { id } = liftCalled({ backend }, 'L-901')
  const client = await openClient(`/lift_edit/${id}?approve_flag=true`, { backend, as: 'manager' })
  await client.see('The policy type is still missing.')
  await client.click('Scope Of Work')
  await client.choose('Policy Type', 'Comprehensive')
  await client.missAfterwards('The policy type is still missing.')
})

test('keeps the spares, the reference and the changes of others when a lift is saved', async () => {
  const client = await openClient('/welcome')
  const lift = liftCalled(client, 'L-001')
  const [spare] = client.backend.rows('spare_parts_master')
  // In the list of spare parts, the group is held in `spare_group_name`. That value is what a
  // spare of a lift stores as `spare_group_id`.
  client.backend.insert('lift_spare_parts', {
    lift_id: lift.id,
    spare_parts_id: spare!.id,
    spare_group_id: spare!.spare_group_name,
  })
  await client.goTo(`/lift_edit/${lift.id}`)
  await client.see('Edit Lift - L-001')
  await client.fill('Speed', '2 m/s')
  await client.choose('Lift Make', 'Meridian')
  // A colleague changes the capacity while the page is open. The page still holds the old value,
  // so sending its whole form unmerged would undo the 900.
  await $api.put(`lift/${lift.id}`, { lift: { capacity: '900' } })
  // Saving takes more than one request. The lift is stored first and its scope of work fails,
  // which the message has to say. The second "Save" completes the rest.
  client.fail('POST', 'tapi/mutliple_insert_lift_spare')
  await client.click('Save')
  await client.see('but its scope of work is not')
  await client.click('Save')
  await client.see('Lift updated successfully')
  await client.at('/lift')
  expect(liftCalled(client, 'L-001')).toMatchObject({
    speed: '2 m/s',
    capacity: '900',
    reference_type_value: lift.reference_type_value,
    status: lift.status,
  })
  const spares = client.backend.rows('lift_spare_parts').filter(({ lift_id }) => lift_id === lift.id)
  // Exactly one spare may remain: none would mean that it was lost, and two that the repeated save
  // added it again.
  expect(spares).toMatchObject([{ spare_parts_id: spare!.id }])
})

test('moves a lift to another building of its customer, and only sends a customer type that was changed', async () => {
  const client = await openClient('/welcome')
  const { id } = liftCalled(client, 'L-001')
  // Takes the lift out of the body of each PUT, to check which fields were sent and not just what
  // is stored.
  const sent = () => client.sent('PUT', `tapi/lift/${id}`).map(({ body }) => (body as { lift: object }).lift)
  await client.goTo(`/lift_edit/${id}`)
  await client.click('Change place')
  await client.choose('Building', 'Tower Two')
  await client.choose('Block', 'A')
  await client.click('Save')
  await client.see('Lift updated successfully')
  const { id: building_id } = client.backend.row('building', { buildingname: 'Tower Two' })
  expect(liftCalled(client, 'L-001')).toMatchObject({ building_id })
  // The customer type was not touched, so it must be absent from the request. Sending it unchanged
  // would still write it. The second visit shows that a real choice is sent.
  expect(sent()[0]).not.toHaveProperty('cus_lift_type')
  await client.at('/lift')

  await client.goTo(`/lift_edit/${id}`)
  await client.choose('Customer Type', 'Trust')
  await client.click('Save')
  await client.see('Lift updated successfully')
  const { id: cus_lift_type } = client.backend.row('client_type_mstr', { clitype: 'Trust' })
  expect(liftCalled(client, 'L-001')).toMatchObject({ cus_lift_type })
})

// In all three cases the list of customers is empty, as for a customer of another team. The status
// is that of the request for the customer's details: 200 leaves it alone, 403 makes it fail. With
// `isMissing`, empty lists are answered with 404.
test.each([
  ['is sent', 200, false],
  ['may only be read with the whole customer', 403, false],
  ['is sent, but the server answers 404 for the empty list of customers', 200, true],
])('keeps the customer number of spares under another team if it %s', async (_, status, isMissing) => {
  const samples = withChangedResponse(createBackend(), 'tapi/customer_dtl?', () => ({ data: [] }))
  const backend = isMissing ? withoutEmptyLists(samples, 404) : samples
  const lift = liftCalled({ backend }, 'L-001')
  backend.insert('lift_spare_parts', { lift_id: lift.id, spare_parts_id: 1, spare_group_id: 1 })
  const client = await openClient(`/lift_edit/${lift.id}`, { backend })
  if (status !== 200) client.fail('GET', `tapi/get_cust_details_data/${lift.customer_id}`, status)
  await client.click('Save')
  await client.see('Lift updated successfully')
  const [request] = client.sent('POST', 'tapi/mutliple_insert_lift_spare')
  const { cust_code } = backend.row('customer_dtl', { id: lift.customer_id })
  // The expected number is read from the stored customer, so saving must not blank it although the
  // list did not contain it.
  expect(request!.body).toMatchObject({ lift_spare_parts: [{ customer_no: cust_code }] })
})

test.each([
  ['lift_edit', 'Customer'],
  ['lift_transfer', 'To Customer'],
])('names the customer of another team in /%s if the server does not send the name', async (page, label) => {
  const promised = createBackend({ withProposals: false })
  const backend = withChangedResponse(promised, 'tapi/customer_dtl?', () => ({ data: [] }))
  const { id, customer_id } = liftCalled({ backend }, 'L-002')
  const { customername } = backend.row('customer_dtl', { id: customer_id })
  const client = await openClient(`/${page}/${id}`, { backend })
  // The list of customers is empty, so the name has to come from a request for this one customer.
  await expect.poll(() => client.valueOf(label)).toBe(customername)

  // Leaves the page, so that the next visit loads the customer again. Both ways to get the name
  // now fail, and the field has to say so instead of staying blank.
  await client.goTo('/profile')
  client.fail('GET', `tapi/get_cust_details_data/${customer_id}`, 403)
  client.fail('GET', `tapi/customer_dtl/${customer_id}`)
  await client.goTo(`/${page}/${id}`)
  await expect.poll(() => client.valueOf(label)).toBe('Could not be loaded')
})

test('saves a lift that never had some required values, but "Next" requires them, and a copy requires its place', async () => {
  const client = await openClient('/welcome')
  const { id } = liftCalled(client, 'L-001')
  // "Save" accepts values that were missing from the start, so that old lifts can still be
  // corrected. "Next" insists on them.
  const LACKS = { sales_tcv: null, cust_handover_date: null, route_no: null }
  await $api.put(`lift/${id}`, { lift: LACKS })
  await client.goTo(`/lift_edit/${id}`)
  await client.fill('Speed', '2 m/s')
  await client.click('Next')
  await client.see('Field is Required (dd-mm-yyyy)')
  await client.click('Save')
  await client.see('Lift updated successfully')
  expect(liftCalled(client, 'L-001')).toMatchObject({ ...LACKS, speed: '2 m/s' })

  // For a copy, the route is required even when saving. The amount and the handover date may still
  // be missing: the last check expects both to be null.
  await client.goTo(`/lift_copy/${id}`)
  await client.click('Save')
  await client.see('Required Field')
  await client.choose('Route', 'Delhi 1')
  await client.click('Save')
  await client.see('Lift updated successfully')
  expect(liftCalled(client, 'L-001')).toMatchObject({ ...LACKS, route_no: expect.any(Number) })
})

test('places a copy in another building without the position of the first lift, with the right to add lifts', async () => {
  const client = await openClient('/welcome', { as: 'technician' })
  const { id: _, ...first } = liftCalled(client, 'L-001')
  const position = { latitude: '28.5', longitude: '77.2', address: 'Ring Road 12' }
  // Inserts two equal copies of L-001 with the same position. The first is only moved, and the
  // second gets a new latitude before it is moved.
  const [copy, moved] = [1, 2].map((number) =>
    client.backend.insert('lift', {
      ...first,
      ...position,
      lift_code: `COPY-${number}`,
      status: 'Just Created',
      created_by: 4,
    }),
  )
  const saved = ({ id }: { id: number }) => client.backend.row('lift', { id })
  await client.goTo(`/lift_copy/${copy!.id}`)
  await client.choose('Building', 'Tower Two')
  await client.choose('Block', 'A')
  await client.click('Save')
  await client.see('Lift updated successfully')
  await client.at('/lift')
  // The old position belongs to the previous building. Keeping it would place the copy at the
  // wrong address.
  expect(saved(copy!)).toMatchObject({ latitude: null, longitude: null, address: '' })

  await client.goTo(`/lift_copy/${moved!.id}`)
  // A position that the user has edited is no longer the inherited one, so the move keeps it: the
  // new 28.6 together with the unchanged 77.2.
  await client.fill('Latitude', '28.6')
  await client.choose('Building', 'Tower Two')
  await client.choose('Block', 'A')
  await client.click('Save')
  await client.see('Lift updated successfully')
  await expect.poll(() => saved(moved!)).toMatchObject({ latitude: '28.6', longitude: '77.2' })
})

test.each([
  ['L-006', true],
  ['L-001', false],
])(
  'moves %s to another customer, after a warning if it is still under contract: %s',
  async (code, isWarned) => {
    // The new customer brings a new building, so location and route are chosen again as well
    // before saving.
    const client = await openClient('/welcome')
    const lift = liftCalled(client, code)
    await client.goTo(`/lift_edit/${lift.id}`)
    await client.choose('Customer', 'Pink Plaza')
    await client.choose('Building', 'Plaza')
    await client.choose('Location', 'Malviya Nagar')
    await client.choose('Route', 'Jaipur 1')
    await client.click('Save')
    if (isWarned) {
      await client.see('Still under a contract of its previous customer: L-006 (CN-1001)')
      // The first "Save" only warns: the lift still belongs to its old customer. The second click
      // confirms the move. L-001 is moved by the first click.
      expect(liftCalled(client, code).customer_id).toBe(lift.customer_id)
      await client.click('Save')
    }
    await client.see('Lift updated successfully')
    const { id } = client.backend.row('customer_dtl', { customername: 'Pink Plaza' })
    expect(liftCalled(client, code).customer_id).toBe(id)
  },
)

test("keeps a colleague's scope of work, spares and answers, and reports what both have changed", async () => {
  const client = await openClient('/welcome')
  const { backend } = client
  const { id: lift_id } = liftCalled(client, 'L-001')
  // Takes the first two spare parts. The lift has `kept` before the page opens, and a colleague
  // adds `added` while it is open.
  const [kept, added] = backend
    .rows('spare_parts_master')
    .map(({ id, spare_group_name }) => ({ lift_id, spare_parts_id: id, spare_group_id: spare_group_name }))
  const ofLift = (table: string) => backend.rows(table).filter((row) => row.lift_id === lift_id)
  // Saves an answer directly, as a colleague would, without the open page noticing.
  const answer = (value_text: string) => {
    const { id } = backend.rows('attribute_lookup_type').find(({ name }) => name === 'Remarks on the cabin')!
    const lift_job_history = [{ lift_id, attribute_lookup_type_id: id, field_type: 'Text', value_text }]
    return $api.post('mutliple_insert_lift_job_history', { lift_job_history, lift_id })
  }
  backend.insert('lift_spare_parts', kept!)
  await client.goTo(`/lift_edit/${lift_id}`)
  await client.see('Edit Lift - L-001')
  await client.fill('Speed', '2 m/s')
  // The page was loaded before this request and knows neither the reference number nor the second
  // spare. Saving the speed has to leave both in place, as well as the answer that follows.
  await $api.post('mutliple_insert_lift_spare', {
    scope_of_work: { ...ofLift('scope_of_work')[0], lift_id, ref_no: 'SOW 7' },
    lift_spare_parts: [kept, added],
    delete_flag: 'true',
  })
  await answer('Mirror broken')
  await client.click('Save')
  await client.see('Lift updated successfully')
  await client.at('/lift')
  expect(ofLift('scope_of_work')).toMatchObject([{ ref_no: 'SOW 7' }])
  expect(ofLift('lift_spare_parts')).toMatchObject([kept, added])
  expect(ofLift('lift_job_history')).toContainEqual(expect.objectContaining({ value_text: 'Mirror broken' }))

  await client.goTo(`/lift_edit/${lift_id}`)
  await client.click('Job History')
  // This time both sides change the same answer, starting from "Mirror broken". Such a conflict
  // cannot be merged, so it has to be reported.
  await client.fill('Remarks on the cabin', 'Mirror mended')
  await client.click('Finish')
  await client.see('Please select Required Fields')
  await client.click('ok')
  await client.choose('Cabin finish', 'Steel')
  // Sent after the failed "Finish", so that the colleague's change is newer than anything the page
  // has loaded.
  await answer('Mirror gone')
  await client.click('Finish')
  await client.see('Someone else has changed "Remarks on the cabin" in the meantime.')
  // The colleague's answer has to survive. Writing "Mirror mended" over it would lose a change
  // that the user has not seen.
  expect(ofLift('lift_job_history')).toContainEqual(expect.objectContaining({ value_text: 'Mirror gone' }))
})

test('keeps spares and answers of groups that are no longer in use', async () => {
  const client = await openClient('/welcome')
  const { backend } = client
  const { id: lift_id } = liftCalled(client, 'L-001')
  // One inactive group is inserted for spares and one for attributes. The form may not offer them
  // any more, but what a lift already has from them must not be dropped on saving.
  const unused = { name: 'Old', group_name: 'Old', drive_type: [1], active: false }
  const [group, answers] = ['spare_group_master', 'attribute_lookup_group'].map((table) =>
    backend.insert(table, unused),
  )
  const { id } = backend.insert('attribute_lookup_type', { name: 'Oil', lookup_group_id: answers!.id })
  const spare = {
    lift_id,
    spare_parts_id: backend.rows('spare_parts_master')[0]!.id,
    spare_group_id: group!.id,
  }
  const answer = { lift_id, attribute_lookup_type_id: id, field_type: 'Text', value_text: 'Thick' }
  backend.insert('lift_spare_parts', spare)
  backend.insert('lift_job_history', answer)

  await client.goTo(`/lift_edit/${lift_id}`)
  await client.see('Edit Lift - L-001')
  await client.fill('Speed', '2 m/s')
  await client.click('Save')
  await client.see('Lift updated successfully')
  const ofLift = (table: string) => backend.rows(table).filter((row) => row.lift_id === lift_id)
  expect(ofLift('lift_spare_parts')).toMatchObject([spare])
  expect(ofLift('lift_job_history')).toContainEqual(expect.objectContaining({ value_text: 'Thick' }))
})

test('opens a lift if the user may not see the groups of spares and attributes, and keeps both', async () => {
  const client = await openClient('/welcome')
  const { id: lift_id } = liftCalled(client, 'L-001')
  const own = (table: string) => client.backend.rows(table).filter((row) => row.lift_id === lift_id)
  client.backend.insert('lift_spare_parts', { lift_id, spare_parts_id: 1, spare_group_id: 1 })
  const { id } = client.backend.row('attribute_lookup_type', { field_type: 'Text' })
  const answer = { lift_id, attribute_lookup_type_id: id, field_type: 'Text', value_text: 'Thick' }
  client.backend.insert('lift_job_history', answer)
  // The edit page comes last on purpose: after the loop, the test goes on there and saves. The
  // refusals are set before each visit, so that they apply while that page loads.
  for (const [page, title] of [
    ['lift_copy', 'Copy Lift'],
    ['lift_transfer', 'Transfer Lift'],
    ['lift_edit', 'Edit Lift'],
  ]) {
    for (const table of ['spare_group_master', 'attribute_lookup_group', 'get_attribute_lookup_and_type'])
      client.fail('GET', `tapi/${table}`, 403)
    await client.goTo(`/${page}/${lift_id}`)
    await client.see(`${title} - L-001`)
  }
  await client.fill('Speed', '2 m/s')
  await client.click('Save')
  await client.at('/lift')
  expect(liftCalled(client, 'L-001').speed).toBe('2 m/s')
  // The groups could not be read, but the spare and the answer are still there, neither lost nor
  // doubled.
  expect(own('lift_spare_parts')).toMatchObject([{ spare_parts_id: 1 }])
  expect(own('lift_job_history')).toMatchObject([answer])
})

test('keeps spares that the server does not send, until a different policy brings new ones', async () => {
  // With undefined, the spares and answers are missing from the response altogether. The page then
  // does not know them, which is different from knowing that there are none.
  const lists = { spare_set: undefined, job_history_set: undefined }
  const tell = eachRow((lift) => ({ ...lift, drive_type_id: 1, lift_category_id: 1, ...lists }))
  const backend = withChangedResponse(createBackend(), 'getLiftEditData', tell)
  const client = await openClient('/welcome', { backend })
  const { id } = liftCalled(client, 'L-001')
  const address = 'tapi/mutliple_insert_lift_spare'
  await client.goTo(`/lift_edit/${id}`)
  await client.see('Edit Lift - L-001')
  await client.fill('Speed', '2 m/s')
  await client.click('Save')
  await client.see('Lift updated successfully')
  await client.at('/lift')
  // Sending a list that was never loaded could replace the stored spares with nothing, so the
  // request has to be left out entirely.
  expect(client.sent('POST', address)).toEqual([])

  await client.goTo(`/lift_edit/${id}`)
  await client.click('Scope Of Work')
  await client.see('The spares of this lift could not be loaded')
  // A different policy brings its own list of spares. From here on the page knows what to save, so
  // the next step sends exactly one request.
  await client.choose('Policy Type', 'Comprehensive')
  await client.see('Doors')
  await client.click('Next')
  await client.see('Scope of work details updated')
  expect(client.sent('POST', address)).toHaveLength(1)
})

test('leaves out the unchanged scope of work of a whole lift if the server sends null for its spares', async () => {
  // Here the server names both lists but sends null. Unlike in the test before, the scope of work
  // can then be saved with "Next" without choosing another policy.
  const tell = eachRow((lift) => ({ ...lift, spare_set: null, job_history_set: null }))
  const backend = withChangedResponse(createBackend(), 'getLiftEditData', tell)
  const client = await openClient('/welcome', { backend })
  const { id: lift_id } = liftCalled(client, 'L-001')
  const sent = () => client.sent('POST', 'tapi/mutliple_insert_lift_spare')
  await client.goTo(`/lift_edit/${lift_id}`)
  await client.see('Edit Lift - L-001')
  await client.click('Save')
  await client.see('Lift updated successfully')
  await client.at('/lift')
  // "Save" covers the whole lift and skips a scope of work that nobody changed. "Next" on that
  // step, further below, sends it even if it is unchanged.
  expect(sent()).toEqual([])

  await client.goTo(`/lift_edit/${lift_id}`)
  await client.click('Scope Of Work')
  await client.see('Doors')
  await client.click('Next')
  await client.see('Scope of work details updated')
  expect(sent()).toHaveLength(1)
  await client.click('Scope Of Work')
  await client.fill('Ref No', 'SOW 9')
  // Now the scope of work has a change of its own, so saving the whole lift has to include it.
  await client.click('Save')
  await client.see('Lift updated successfully')
  expect(backend.row('scope_of_work', { lift_id }).ref_no).toBe('SOW 9')
})

test('records the job history of a lift for which the server sends no answers', async () => {
  const client = await openClient('/welcome', { backend: createBackend({ withProposals: false }) })
  const { id } = liftCalled(client, 'L-001')
  // The attributes depend on the drive type, so the lift gets one before its page is opened.
  await $api.put(`lift/${id}`, { lift: { drive_type_id: 1 } })
  const sent = () => client.sent('POST', 'tapi/mutliple_insert_lift_job_history').map(({ body }) => body)
  await client.goTo(`/lift_edit/${id}`)
  await client.see('Edit Lift - L-001')
  await client.fill('Speed', '2 m/s')
  await client.click('Save')
  await client.see('Lift updated successfully')
  await client.at('/lift')
  // No answer was given, so saving the speed must not create a job history. The second visit
  // answers one question and expects a single request.
  expect(sent()).toEqual([])

  await client.goTo(`/lift_edit/${id}`)
  await client.click('Job History')
  await client.choose('Cabin finish', 'Steel')
  await client.click('Finish')
  await client.see('Job history updated')
  expect(sent()).toMatchObject([{ lift_id: id, lift_job_history: [{ field_type: 'List' }] }])
})

test('asks for the attributes of a drive type that was chosen on the same page', async () => {
  const client = await openClient('/welcome', { backend: createBackend({ withProposals: false }) })
  const { id } = liftCalled(client, 'L-001')
  await $api.put(`lift/${id}`, { lift: { drive_type_id: 1 } })
  await client.goTo(`/lift_edit/${id}`)
  // The choice is not saved. The questions have to follow what the form shows now, not the drive
  // type 1 that is stored.
  await client.choose('Drive Type', 'Hydraulic')
  await client.click('Job History')
  await client.see('Hydraulics')
  await client.click('Lift Details')
  await client.choose('Drive Type', 'Traction')
  await client.click('Job History')
  await client.see('Cabin finish')
  // Checked after the questions for "Traction" are visible, so the earlier ones must have been
  // replaced and not merely added to.
  expect(client.reads('Hydraulics')).toBe(false)
})

test('keeps spares and answers that the server no longer sends when the lift is saved', async () => {
  const backend = createBackend()
  const { id } = backend.row('lift', { lift_code: 'L-001' })
  const { id: lookup } = backend.row('attribute_lookup_type', { field_type: 'Text' })
  const spare = { lift_id: id, spare_parts_id: 1, spare_group_id: 1 }
  const answer = { lift_id: id, attribute_lookup_type_id: lookup, field_type: 'Text', value_text: 'Thick' }
  backend.insert('lift_spare_parts', spare)
  backend.insert('lift_job_history', answer)
  // Switches the response during the test. While it is false, the page loads the real spares and
  // answers. Once it is true, they are sent as null, as if they had vanished before the save.
  let isOpen = false
  const forgetful = withChangedResponse(backend, 'getLiftEditData', (told) =>
    isOpen ? eachRow((lift) => ({ ...lift, spare_set: null, job_history_set: null }))(told) : told,
  )
  const client = await openClient(`/lift_edit/${id}`, { backend: forgetful })
  await client.see('Edit Lift - L-001')
  isOpen = true
  await client.fill('Speed', '2 m/s')
  await client.click('Save')
  await client.see('Lift updated successfully')
  // Null in a later response must not be taken for a colleague's deletion. Otherwise the merge
  // would remove the spare and the answer.
  expect(backend.row('lift_spare_parts', { lift_id: id })).toMatchObject(spare)
  expect(backend.row('lift_job_history', { lift_id: id, attribute_lookup_type_id: lookup })).toMatchObject(
    answer,
  )
})

test('waits for the position before saving, also from a later step', async () => {
  const client = await openClient('/welcome')
  const { id } = liftCalled(client, 'L-001')
  let tell: PositionCallback | undefined
  // Replaces the whole navigator, so the values needed from the real one are copied.
  // `getCurrentPosition` only keeps the callback, which lets the test decide when the position is
  // found.
  vi.stubGlobal('navigator', {
    userAgent: navigator.userAgent,
    language: 'en',
    geolocation: { getCurrentPosition: (found: PositionCallback) => (tell = found) },
  })
  for (const [latitude, button] of [
    [28.5, 'Save'],
    [28.6, 'Next'],
  ] as const) {
    await client.goTo(`/lift_edit/${id}`)
    await client.see('Edit Lift - L-001')
    await client.click('I am at the lift: use my position')
    // In the second round the user has already moved on to a later step while the position is
    // still awaited.
    if (button === 'Next') await client.click('Scope Of Work')
    await client.click(button)
    // The position arrives 100 ms after the click. A save that did not wait would store the old
    // latitude. The values 28.5 and 28.6 differ so that the second round cannot pass with the
    // result of the first.
    setTimeout(() => tell!({ coords: { latitude, longitude: 77.2 } } as GeolocationPosition), 100)
    await expect.poll(() => liftCalled(client, 'L-001').latitude).toBe(String(latitude))
    // Lets the return to the list finish before the next round opens the lift again.
    if (button === 'Save') await client.at('/lift')
  }
  vi.unstubAllGlobals()
})

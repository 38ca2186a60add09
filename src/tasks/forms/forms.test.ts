/*
 * Drives the form pages through a test client, as a user would, and then reads the backend's rows
 * directly to see what was saved. The helpers find forms by name, and two tests build one called
 * "Round" with `drawUp`. Lost and failed responses are set up before the click that triggers the
 * request. Rows of other people are written by calling the backend past the client, and one test
 * mounts a single `GridCell` on its own.
 */
import { expect, test } from 'vitest'
import { reactive } from 'vue'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'
import { mount } from '../../../test/mount'
import { Person, settle, until } from '../../../test/person'
import GridCell from './GridCell.vue'
import type { StoredRow } from './master-form'

type Client = Awaited<ReturnType<typeof openClient>>

const formsOf = ({ backend }: Client, name: string) =>
  backend.rows('form_maintenance').filter(({ form_name }) => form_name === name)
const rowsOf = (client: Client, name: string) => formsOf(client, name)[0]!.completed_form_data as StoredRow[]
/**
 * The id is looked up on each call, so "Round" has to be saved before this is used.
 */
const gives = (client: Client) => client.sent('PUT', `tapi/form_maintenance/${idOf(client)}`)
const idOf = (client: Client) => formsOf(client, 'Round')[0]!.id

/**
 * Stops before saving, so that a test can first arrange for the response to be lost. "Yes" makes
 * the field mandatory, which the later "Field is required" relies on.
 */
async function drawUp(client: Client) {
  await client.click('Add form')
  await client.fill('Form Name', 'Round')
  await client.fill('Field Name', 'Place')
  await client.choose('Field Type', 'Text')
  await client.click('Yes')
}

test('rejects two fields with the same name', async () => {
  const client = await openClient('/form_maintenance')
  await client.click('Edit Yearly inspections')
  await until(() => client.offers('Save'), 'the form')
  const [, second] = formsOf(client, 'Yearly inspections')[0]!.form_data as { field_name: string }[]
  // The space at the end shows that names differing only in this still count as the same.
  await client.fill('Field Name', `${second!.field_name} `)
  await client.click('Save')
  await client.see('Another field has this name')
})

test('creates a form only once, and keeps the rows of two people who fill it in', async () => {
  const client = await openClient('/form_maintenance')
  await drawUp(client)
  client.loseResponse('POST', 'tapi/form_maintenance')
  await client.click('Save')
  await client.see('Form saved')
  // An array in `toMatchObject` must have the same length, so a second "Round" from a repeated
  // request would fail here.
  expect(formsOf(client, 'Round')).toMatchObject([
    { form_type: 'Master', form_data: [{ id: 1, field_name: 'Place', optional_or_mad: '1' }] },
  ])

  const address = `/tapi/form_maintenance/${idOf(client)}`
  // The key `1` is the id of the field, and `1_0` holds the typed text for that field in the row
  // at position 0.
  const theirs = { 1: 'Roof', '1_0': 'Roof', updated_by: 'Imran' }
  const headers = { authorization: `Bearer ${localStorage.TOKEN}`, 'content-type': 'application/json' }
  const body = JSON.stringify({ form_maintenance: { completed_form_data: [theirs] } })
  await client.backend.handle({ method: 'PUT', url: address, headers, body })

  // The list was loaded before this row was added.
  await client.click('Fill in Round')
  await until(() => client.offers('Add line'), 'the rows')
  // "Roof" can only appear if opening the form loads its rows again.
  expect(await client.valueOf('Place')).toBe('Roof')
  await client.click('Add line')
  await client.click('Save')
  await client.see('Field is required')
  await new Person(document.querySelector('[data-line="1"]')!).fill('Place', 'Cellar')
  // The arrow key moves the focus to the same field one line up, from "Cellar" to "Roof".
  const up = new KeyboardEvent('keydown', { key: 'ArrowUp', bubbles: true })
  document.querySelector('[data-line="1"] input')!.dispatchEvent(up)
  expect(document.activeElement).toHaveProperty('value', 'Roof')

  // The client's helpers take paths without the leading slash that `handle` gets.
  client.loseResponse('PUT', address.slice(1))
  await client.click('Save')
  await client.see('This may not have been saved')
  await client.click('Save')
  await client.see('Data Added Successfully!')
  expect(client.reads('Not saved')).toBe(false)
  // The second save is a second request but adds no second "Cellar": the line remembers position 1
  // from the first attempt and is written there again.
  expect(gives(client)).toHaveLength(2)
  expect(rowsOf(client, 'Round')).toMatchObject([theirs, { 1: 'Cellar', '1_1': 'Cellar' }])

  // Someone who loaded the rows earlier overwrites the new one. The client checks this soon after saving.
  await client.backend.handle({ method: 'PUT', url: address, headers, body })
  // The overwrite leaves one row. The count returns to two only when the client notices the loss
  // and sends its own row again.
  await until(() => rowsOf(client, 'Round').length === 2, 'the row that was written over')
  await until(
    () => client.sent('POST', 'analytics/api/form_master_sync_add').length > 0,
    'the analytics rows',
  )
  await client.click('OK')
  await client.see('Visits of the insurer')
})

test('adds a line on Enter in a filled cell, and saves it only if something is entered', async () => {
  const backend = createBackend()
  // Gives "Round" another id than in earlier tests, whose rows are still checked for a while after they were saved.
  const { id: _, ...form } = backend.row('form_maintenance', { form_name: 'Visits of the insurer' })
  backend.insert('form_maintenance', { ...form, form_name: 'Doors' })
  const client = await openClient('/form_maintenance', { backend })
  await drawUp(client)
  await client.click('Save')
  await client.click('Fill in Round')
  await until(() => client.offers('Save'), 'the rows')
  // The cells are queried anew on each call, because Enter adds lines to the page.
  const cells = () => [...document.querySelectorAll<HTMLInputElement>('[data-line] input')]
  const enter = () =>
    cells()
      .at(-1)!
      .dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true }))
  // Enter in an empty cell must add nothing. `settle` gives a wrongly added line time to appear
  // before the count.
  enter()
  await settle()
  expect(cells()).toHaveLength(1)
  for (const [index, place] of ['Roof', 'Cellar'].entries()) {
    await new Person(document.querySelector(`[data-line="${index}"]`)!).fill('Place', place)
    enter()
    // The new line is rendered and focused after the key event, so the next round has to wait for
    // it.
    await until(() => document.activeElement === cells()[index + 1], 'the focus in the next line')
  }
  await client.click('Save')
  await client.see('Data Added Successfully!')
  // Enter after "Cellar" has left a third, empty line. It is neither saved nor reported as a
  // missing mandatory answer.
  expect(rowsOf(client, 'Round').map((row) => row[1])).toEqual(['Roof', 'Cellar'])
})

test('keeps a number that is confirmed while a phone is still composing it', () => {
  const state = reactive({ count: '8' })
  mount(GridCell, () => ({
    question: { field_name: 'Passengers', field_type: 'Numeric' },
    fault: '',
    modelValue: state.count,
    'onUpdate:modelValue': (count: string) => (state.count = count),
  }))
  const field = document.querySelector('input')!
  // No `compositionend` follows, and in that state Vue's `v-model` on a text field holds back
  // `input` events. The confirmed number must reach the state all the same, without its comma:
  // "1,200" becomes "1200".
  field.dispatchEvent(new Event('compositionstart'))
  field.value = '1,200'
  for (const type of ['input', 'change']) field.dispatchEvent(new Event(type))
  expect(state.count).toBe('1200')
})

test('allows no changes to rows that could not be loaded, and warns if the list is outdated', async () => {
  const client = await openClient('/form_maintenance')
  await client.see('Yearly inspections')
  const { id } = formsOf(client, 'Yearly inspections')[0]!
  client.fail('GET', `tapi/form_maintenance/${id}`)
  await client.click('Fill in Yearly inspections')
  await client.see('This could not be loaded')
  // A save sends the complete list of rows, so saving without having loaded them would overwrite
  // what is stored.
  expect([client.offers('Add line'), client.offers('Save')]).toEqual([false, false])
  await client.click('Try again')
  await until(() => client.offers('Save'), 'the rows')

  // Going back loads the list again. If that fails, the user must learn that the list may be
  // outdated.
  client.fail('GET', 'tapi/get_all_forms_master')
  await client.click('Back')
  await client.see('The list could not be loaded in full')
  await client.click('Try again')
  await client.missAfterwards('The list could not be loaded in full')
})

test('searches all forms while the user is typing', async () => {
  const client = await openClient('/form_maintenance')
  await client.see('Yearly inspections')
  await client.fill('Search', 'insurer')
  await client.missAfterwards('Yearly inspections')
  await client.fill('Search', 'in')
  await client.see('Yearly inspections')
  await client.fill('Search', '')
  await client.see('Yearly inspections')
  // The search text is taken literally. As a pattern, `.*` would match every form.
  await client.fill('Search', '.*')
  await client.see('Nothing found')
})

test('replaces the people who have a form, and asks before taking it away from everyone', async () => {
  const client = await openClient('/form_maintenance')
  const usersOf = () => formsOf(client, 'Visits of the insurer')[0]!.users as number[]
  // Makes sure that the later comparison with `[2]` proves a change.
  expect(usersOf()).not.toEqual([2])
  await client.click('Assign Visits of the insurer')
  await client.see('replace those who have the form now')
  const before = usersOf()
  await client.click('Save')
  // Saving with no one chosen asks first, and "No" must leave the users as they were.
  await client.click('No')
  await client.missAfterwards('No one is chosen')
  expect(usersOf()).toEqual(before)
  await client.choose('Department', 'Service')
  await client.choose('Users', 'Vikram Nair')
  await client.click('Save')
  await client.see('People assigned')
  // The chosen person replaces the former users and is not added to them.
  expect(usersOf()).toEqual([2])

  await client.click('Assign Visits of the insurer')
  await client.click('Save')
  await client.click('Yes')
  await until(() => usersOf().length === 0, 'the form to be its author’s alone')
})

test('offers no changes to users without the right to edit', async () => {
  const client = await openClient('/form_maintenance', { as: 'technician' })
  await client.see('Yearly inspections')
  // The filter collects the forbidden buttons that are offered, so a failure names them.
  expect(['Edit', 'Assign', 'Inactivate'].filter((name) => client.offers(name))).toEqual([])
  await client.click('View Yearly inspections')
  expect(await client.valueOf('Form Name')).toBe('Yearly inspections')
  expect(client.offers('Save')).toBe(false)
})

/*
 * Checks walk-ins, their sales lines and visitor feedback, mostly by using the screens through a
 * test client. Tests that need special data or a changed server create a backend and pass it to
 * `openClient`; the others reach theirs through `client.backend`. Failures and lost responses must
 * be set up before the click that sends the request. The results are then read from the screen,
 * the stored rows or the list of sent requests, and the number of requests shows whether a retry
 * has sent something twice.
 */
import { expect, test, vi } from 'vitest'
import { $tenant } from '@/frame/requests/http'
import { createBackend } from '../../../backend/backend'
import { signIn } from '../../../backend/testing'
import { openClient } from '../../../test/client'
import { until } from '../../../test/person'
import { answeredQuestions } from './feedback/walkin-feedback'
import { chosenText, OTHERS, toChoice } from './others'
import { readWalkins, walkinPages } from './read-walkins'
import { REASONS } from './sales/sales-line'

// Covers the three cases of `toChoice`: an option, typed text and no value. Typed text moves to
// `text` under "Others", and `chosenText` has to bring back exactly what was stored, including
// null.
test.each([
  ['Design', 'Design', ''],
  ['Too heavy', OTHERS, 'Too heavy'],
  [null, null, ''],
])('opens the saved reason %j as %j and saves it unchanged', (stored, word, text) => {
  const choice = toChoice(stored, REASONS)
  expect(choice).toEqual({ word, text })
  expect(chosenText(choice)).toBe(stored)
})

test('combines the saved answers to a question, including all ticked options', () => {
  // `as const` makes the list of options readonly, so each row below spreads it into an array of
  // its own.
  const liked = {
    question: 'Liked?',
    question_type: 'Multiple Choice',
    answer_text: ['A', 'B', 'C'],
  } as const
  const served = { question: 'Served?', question_type: 'Scale', answer_text: ['5', '1', '3'] } as const
  // Rows 1 and 3 answer the same question with one ticked option each. They have to become one
  // question with the answer `['A', 'C']`, while row 2 stays a question of its own.
  const rows = [
    { id: 1, ...liked, answer_text: [...liked.answer_text], result: 'A' },
    { id: 2, ...served, answer_text: [...served.answer_text], result: '3' },
    { id: 3, ...liked, answer_text: [...liked.answer_text], result: 'C' },
  ]
  const questions = answeredQuestions(rows)
  expect(questions.map(({ answervalue }) => answervalue)).toEqual([['A', 'C'], expect.any(Number)])
  // The answer to a scale is a position in `answer_text`, not the text itself. Looking it up in
  // the returned list lets the test pass whatever order the options are put in.
  expect(questions[1]!.answer_text[Number(questions[1]!.answervalue)]).toBe('3')
})

test('loads the walk-ins of a large team in order, and fails if some are missing', async ({
  onTestFinished,
}) => {
  const people = Array.from({ length: 301 }, (_, place) => place)
  // The walk-ins get the ids 9 to 12, but their users are not in ascending order. Sorted by user,
  // the ids would be 10, 12, 11, 9, and the second page would wrongly hold 9 instead of 12.
  const walkins = [300, 0, 150, 1].map((user, place) => ({ id: place + 9, user }))
  // Limits the rows in one answer. It has no effect until it is lowered at the end of the test.
  let most = Infinity
  const get = vi.spyOn($tenant, 'get')
  // Restores the real method even if an assertion fails, so that later tests do not get these
  // answers.
  onTestFinished(() => get.mockRestore())
  get.mockImplementation(async (_, config) => {
    const { user_id, count, size } = config!.params as { user_id: number[]; count: string; size: number }
    const rows = walkins.filter(({ user }) => user_id.includes(user))
    // Answers a request for the count with the full number of matches, and any other with at most
    // `size` rows. The two can therefore disagree once `most` is lowered.
    return {
      data: { data: count === 'true' ? [{ count: rows.length }] : rows.slice(0, Math.min(size, most)) },
    }
  })
  const { data, count } = (await readWalkins({}, people, { page: 2, size: 3 })).data
  // With three rows to a page, the first holds 9, 10 and 11. That leaves 12 for the second, out of
  // 4 in total.
  expect([data.map(({ id }) => id), count]).toEqual([[12], 4])
  const readPage = walkinPages()
  await readPage({}, people, { page: 1, size: 3 })
  const asked = get.mock.calls.length
  // Moving on from page 1 to page 2 is served from what has been read already, so the number of
  // requests stays the same.
  expect((await readPage({}, people, { page: 2, size: 3 })).data.data).toHaveLength(1)
  expect(get, 'another page needs no request').toHaveBeenCalledTimes(asked)
  // Asking for page 2 again counts as a reload, and going back to page 1 as a new search. Both
  // have to fetch fresh rows.
  for (const page of [2, 1]) {
    const before = get.mock.calls.length
    await readPage({}, people, { page, size: 3 })
    expect(get.mock.calls.length, 'a reload or a new search needs one').toBeGreaterThan(before)
  }
  // Each answer now holds one row at most while the count still says 4. An incomplete list must be
  // an error, not a shorter page.
  most = 1
  await expect(readWalkins({}, people, { page: 1, size: 3 })).rejects.toThrow('missing')
})

// Without the optional calls, some saved details cannot be loaded into the form. The test adds a
// customer and a walk-in, then checks that an edit leaves such details as they were.
test('adds and edits customers and walk-ins without the optional calls of the server', async () => {
  const backend = createBackend({ withProposals: false })
  const client = await openClient('/customer/add/Customer', { backend })
  await client.fill('Name', 'Aurum')
  await client.click('Add')
  await client.see('Aurum added')
  await client.at('/customer')

  await client.goTo('/walkin/landing')
  await client.click('Add walk-in')
  await client.fill('Name', 'Meera Joshi')
  // The server stores the walk-in but its response never arrives. One click on Save must still end
  // in success and leave a single row.
  client.loseResponse('POST', 'tapi/walkins')
  await client.click('Save')
  await client.see('Walkins Added Sucessfully')
  expect(backend.rows('walkins').filter(({ name }) => name === 'Meera Joshi')).toHaveLength(1)

  const before = backend.row('walkins', { name: 'Farid Khan' })
  await client.click('Edit Farid Khan')
  await client.see('Some saved details could not be loaded')
  const call = await signIn('Administrator', 'acme', backend)
  // Changes the name behind the open form. The first Save only reports this, and the second one
  // puts the user's own name in place.
  await call('PUT', `/tapi/walkins/${before.id}`, { walkin: { name: 'Farid A. Khan' } })
  await client.fill('Name', 'F. Khan')
  await client.fill('Mobile', '9810099999')
  await client.click('Save')
  await client.see('Someone else has changed the name in the meantime')
  await client.click('Save')
  await client.see('Walkins Updated Sucessfully')
  const { about, occasions_id, campaigns_id } = before
  expect(backend.row('walkins', { name: 'F. Khan' })).toMatchObject({
    about,
    occasions_id,
    campaigns_id,
    mobile_no: '9810099999',
  })
  // If these were null from the start, the comparison above would also pass for details that had
  // been lost. This makes sure that there was something to keep.
  expect([about, occasions_id, campaigns_id]).not.toContain(null)
})

// Goes through three edits of one walk-in whose product cannot be loaded: another field only, then
// a new product, then a new division.
test('shows the division of a walk-in that is only available in the list, and keeps its product', async () => {
  const backend = createBackend({ withProposals: false })
  const { id, subdivision_id } = backend.row('walkins', { name: 'Kavya Rao' })
  const client = await openClient('/walkin/landing', { backend })
  const save = async () => {
    await client.click('Save')
    await client.see('Walkins Updated Sucessfully')
    await client.missAfterwards('Edit walk-in')
  }
  await client.click('Edit Kavya Rao')
  await client.fill('Mobile', '9810099999')
  expect(await client.valueOf('Division')).toBe('Gold')
  await save()
  // The product field was blank in the form, yet the stored product has to survive, because
  // neither it nor the division was changed.
  expect(backend.row('walkins', { id })).toMatchObject({ division_id: 1, subdivision_id })

  await client.click('Edit Kavya Rao')
  await client.choose('Product', 'Gold chains')
  await save()
  expect(backend.row('walkins', { id })).toMatchObject({ division_id: 1, subdivision_id: 2 })

  await client.click('Edit Kavya Rao')
  await client.choose('Division', 'Diamond')
  await save()
  // A product belongs to one division. After the move from division 1 to 2, the old product has to
  // be cleared, not kept.
  expect(backend.row('walkins', { id })).toMatchObject({ division_id: 2, subdivision_id: null })
})

test('offers no products for a walk-in until its division is known', async () => {
  const backend = createBackend({ withProposals: false })
  // The walk-in below belongs to this inactive division. Its products cannot be offered, so the
  // form has to ask for a division first.
  const { id: division_id } = backend.insert('division', { name: 'Silver', active: false, entity_id: 1 })
  // Leaves out the id, so that the copy becomes a walk-in of its own.
  const { id: _, ...walkin } = backend.row('walkins', { name: 'Kavya Rao' })
  backend.insert('walkins', { ...walkin, name: 'Noor Ali', division_id })
  const client = await openClient('/walkin/landing', { backend })
  await client.click('Edit Noor Ali')
  await client.see('Some saved details could not be loaded')
  await client.click('Product')
  await client.see('Choose a division first')
  await client.choose('Division', 'Gold')
  await client.choose('Product', 'Gold rings')
})

test("lists only the team's walk-ins, although the user may see all of them", async () => {
  const client = await openClient('/walkin/landing', { as: 'manager' })
  await client.see('Farid Khan')
  // Checked only after a walk-in of the team has appeared. On a list that is still loading, the
  // name would be missing anyway.
  expect(client.reads('Kavya Rao')).toBe(false)
})

// `walkinBody` fills `created_by` with the current user, and `changeWalkin` has to replace it with
// the one stored. The body of the request is checked for the colleague's id.
test('leaves a walk-in to the colleague who added it when someone else edits it', async () => {
  const backend = createBackend()
  const { id: _, ...walkin } = backend.row('walkins', { name: 'Farid Khan' })
  const { id: created_by } = backend.row('users', { email: 'vikram@acme.co' })
  const { id } = backend.insert('walkins', { ...walkin, name: 'Noor Ali', created_by })
  const client = await openClient('/walkin/landing', { backend })
  await client.click('Edit Noor Ali')
  await client.fill('Mobile', '9810099999')
  await client.click('Save')
  await client.see('Walkins Updated Sucessfully')
  const { body } = client.sent('PUT', `tapi/walkins/${id}`)[0]!
  expect(body).toMatchObject({ walkin: { mobile_no: '9810099999', created_by } })
})

// Both sales have the same details, so the older one must not be mistaken for the new one whose
// response is lost.
test('saves a sale once despite a lost response, in addition to an older one like it', async () => {
  const client = await openClient('/walkin/landing')
  const sell = async () => {
    await client.click('Gold rings')
    await client.click('Save')
  }
  await client.click('Sales Farid Khan')
  await sell()
  await client.see('Gold rings saved')
  client.loseResponse('POST', 'tapi/walkintransactions')
  await sell()
  await client.see('2 of 2')
  // One request for each sale. A third would mean that the lost one had been sent again.
  expect(client.sent('POST', 'tapi/walkintransactions')).toHaveLength(2)
})

test('does not add a second sales line on a retry, and marks the walk-in as converted', async () => {
  const client = await openClient('/walkin/landing')
  await client.see('Farid Khan')
  await client.click('Sales Farid Khan')
  await client.click('Gold rings')
  // The sales line is stored, but the request that marks the walk-in as converted fails, so the
  // form reports an error.
  client.fail('PUT', 'tapi/walkins/2')
  await client.click('Save')
  await client.see('Not saved')
  await client.click('Save')
  await client.see('1 of 1')
  // The form is unchanged on the second click, so the saver skips the line and repeats only the
  // request for the walk-in.
  expect(client.sent('POST', 'tapi/walkintransactions')).toHaveLength(1)
  expect(client.sent('PUT', 'tapi/walkins/2').at(-1)?.body).toEqual({ walkin: { converter: true } })
})

test('keeps changes that others have made to a sales line, and rejects edits once it is inactive', async () => {
  const client = await openClient('/walkin/landing')
  await client.click('Sales Farid Khan')
  await client.click('Gold rings')
  await client.click('Save')
  await client.click('Edit Gold rings')
  await client.fill('Comments', 'For the wedding')
  const { id } = client.backend.rows('walkintransactions').at(-1)!
  // Calls the server directly, past the open form, and so stands for a change by someone else.
  const change = (walkintransaction: object) => $tenant.put(`walkintransactions/${id}`, { walkintransaction })
  await change({ follow_up: 'Call on Monday' })
  await client.click('Save')
  // Waits until the form is gone, since the row is complete only after the save.
  await client.missAfterwards('Item Number')
  expect(client.backend.row('walkintransactions', { id })).toMatchObject({
    comments: 'For the wedding',
    follow_up: 'Call on Monday',
  })
  await client.click('Edit Gold rings')
  await change({ active: false })
  await client.click('Save')
  await client.see('Someone else has inactivated this sales line.')
})

// Two lines with different times belong to two visitors, which makes it visible on screen whose
// sales are listed.
test('shows only the sales of one visitor, even if the response contains others', async () => {
  const backend = createBackend()
  const farid = backend.row('walkins', { name: 'Farid Khan' })
  const line = { converted: false, active: true, entity_id: 1 }
  backend.insert('walkintransactions', { ...line, walkins_id: farid.id, in_time: '10:11:00' })
  backend.insert('walkintransactions', { ...line, walkins_id: Number(farid.id) + 1, in_time: '12:13:00' })
  const { handle } = backend
  // Removes the walk-in from the address, so the answer is no longer limited to one visitor and
  // the client has to filter it. `handle` was taken out beforehand, because the new function would
  // otherwise call itself.
  backend.handle = (request) => handle({ ...request, url: request.url.replace(/walkins_id=\d+/, '') })
  const client = await openClient('/walkin/landing', { backend })
  await client.click('Sales Farid Khan')
  await client.see('10:11')
  expect(client.reads('12:13')).toBe(false)
})

// Rows of the report lack fields such as `employee_id` that the form needs. Editing is therefore
// not offered, but inactivating needs only the id and has to work.
test('shows the sales of a visitor from the report if they cannot be listed, to be inactivated only', async () => {
  const backend = createBackend({ withProposals: false })
  const client = await openClient('/walkin/landing', { backend })
  await client.click('Sales Farid Khan')
  await client.click('Gold rings')
  await client.click('Save')
  await client.see('· GOLD RINGS')
  expect(client.offers('Edit Gold rings')).toBe(false)
  await client.click('Inactivate Gold rings')
  await client.click('Inactivate')
  await client.see('No counter yet')
})

test('saves the feedback of a visitor only once, even from two windows', async () => {
  const backend = createBackend()
  const { id: walkins_id } = backend.row('walkins', { name: 'Farid Khan' })
  // The answer to a deleted question does not count.
  backend.insert('feedback_answer_result', { walkins_id, question_id: 999, result: 'Yes', entity_id: 1 })
  const client = await openClient('/walkin/landing', { backend })
  await client.click('Feedback Farid Khan')
  await client.see('How well were you served?')
  const { id: question_id } = client.backend.rows('feedback_question')[0]!
  const feedback_answers_results = { walkins_id, question_id, result: 'Yes', entity: 1 }
  // Sent after the form has opened, as if from a second window. The form does not know of it until
  // Submit.
  await $tenant.post('feedback_answer_result', { feedback_answers_results })
  await client.click('Submit')
  await (await client.beside('Submit as it is?')).click('Yes')
  await client.see('Someone else has saved feedback for this visitor in the meantime.')
  // The one request is the direct call above. The form must not have sent any of its own.
  expect(client.sent('POST', 'tapi/feedback_answer_result')).toHaveLength(1)
})

test('sends only those answers again that were not saved', async () => {
  const client = await openClient('/walkin/landing')
  await client.see('Farid Khan')
  await client.click('Feedback Farid Khan')
  await client.see('How well were you served?')
  // One request fails outright, and another is stored without a response. The second Submit has to
  // repeat the former but not the latter, and the total of 5 covers both clicks.
  client.fail('POST', 'tapi/feedback_answer_result')
  client.loseResponse('POST', 'tapi/feedback_answer_result')
  await client.click('Submit')
  await (await client.beside('Submit as it is?')).click('Yes')
  await client.see('Some answers may not be saved yet')
  await client.click('Submit')
  await client.see('Feedback saved')
  expect(client.sent('POST', 'tapi/feedback_answer_result')).toHaveLength(5)
})

test('saves each answer to choose from once, even after a lost response', async () => {
  const backend = createBackend()
  // The id 0 opens the form for a new question.
  const client = await openClient('/walkin/feedback/questions/0', { backend })
  await client.fill('Question', 'Will you come again?')
  await client.choose('Type', 'Yes or No')
  // The first answer is stored although the form reports doubt. The second Save must add neither
  // another question nor another 'Yes'.
  client.loseResponse('POST', 'tapi/feedback_answer')
  await client.click('Save')
  await client.see('This may not have been saved')
  await client.click('Save')
  await client.see('1 . Will you come again?')
  const [{ id }, ...others] = backend
    .rows('feedback_question')
    .filter(({ question }) => question === 'Will you come again?')
  expect(others).toEqual([])
  const stored = backend.rows('feedback_answer').filter(({ question_id }) => question_id === id)
  expect(stored.map(({ answer_text }) => answer_text)).toEqual(['Yes', 'No'])
})

test('keeps an edited question and its answers when a save is interrupted', async () => {
  const backend = createBackend()
  const client = await openClient('/walkin/feedback/questions/0', { backend })
  const write = async (maximum: string) => {
    await client.fill('Maximum', maximum)
    await client.click('Save')
  }
  await client.fill('Question', 'How long did you wait?')
  await client.choose('Type', 'Scale')
  await client.click('Ticks from a range of numbers')
  await client.fill('Minimum', '0')
  await client.fill('Step', '5')
  await write('10')
  await client.see('1 . How long did you wait?')
  const { id } = backend.row('feedback_question', { question: 'How long did you wait?' })
  const answers = () => backend.rows('feedback_answer').filter(({ question_id }) => question_id === id)
  // Joins each answer with its maximum, because 5 occurs in both scales: '5 of 10' is an old
  // answer and '5 of 15' a new one.
  const tellings = () => answers().map(({ answer_text, max }) => `${answer_text} of ${max}`)
  const before = ['0 of 10', '5 of 10', '10 of 10']
  expect(tellings()).toEqual(before)

  await client.click('Edit How long did you wait?')
  await until(() => !client.offers('Edit How long did you wait?'), 'the question in the form')
  // Makes the removal of the second old answer, 5, fail. The save has to stop and leave the three
  // old answers as they were.
  client.fail('DELETE', `tapi/feedback_answer/${answers()[1]!.id}`)
  await write('15')
  await client.see('Not saved')
  // Polls, because the answers may be put back only after the message has appeared.
  await expect.poll(tellings).toEqual(before)

  // The response for the first new answer is lost: the answer stays, and the retry does not add it again.
  client.loseResponse('POST', 'tapi/feedback_answer')
  await client.click('Save')
  // The new 0 has replaced the old one, and the save has stopped there. The old 5 and 10 remain
  // until the next click.
  await expect.poll(() => tellings().toSorted()).toEqual(['0 of 15', '10 of 10', '5 of 10'])
  await client.click('Save')
  await client.see('1 . How long did you wait?')
  // From 0 to 15 in steps of 5 there are four answers, each stored once. They are sorted as text,
  // which puts '5 of 15' last.
  expect(tellings().toSorted()).toEqual(['0 of 15', '10 of 15', '15 of 15', '5 of 15'])
  expect(backend.row('feedback_question', { id })).toMatchObject({ question: 'How long did you wait?' })
})

test('offers the salesmen as managers if no designation is marked for sales', async () => {
  const backend = createBackend()
  const call = await signIn('Administrator', 'acme', backend)
  const { id } = backend.row('department', { name: 'Sales' })
  // Takes the mark from the department and, below, from every designation. Managers then fall back
  // to the salesmen, and those have no marked department either.
  await call('PUT', `/tapi/department/${id}`, { department: { sales: 0 } })
  for (const row of backend.rows('designation').filter(({ sales }) => sales))
    await call('PUT', `/tapi/designation/${row.id}`, { designation: { sales: 0 } })
  // Kept before `backend.handle` is replaced, so that the new function can pass requests on to it.
  const answers = backend.handle
  // The server may return no one if nothing is marked.
  backend.handle = async (request) =>
    /=no_(department|designation)_id/.test(request.url)
      ? { ...(await answers(request)), body: '{"data":[]}' }
      : answers(request)
  const client = await openClient('/walkin/landing', { backend })
  await client.click('Sales Farid Khan')
  await client.click('Gold rings')
  await client.click('Manager')
  await client.see('No department is marked under "Sales departments"')
  await call('PUT', `/tapi/department/${id}`, { department: { sales: 1 } })
  // The open form still has the empty list. After it is opened again, the marked department
  // supplies the managers, although no designation is marked.
  await client.click('Cancel')
  await client.click('Gold rings')
  await client.choose('Manager', 'Neha')
})

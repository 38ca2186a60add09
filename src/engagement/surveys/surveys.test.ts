/*
 * Runs the survey pages as a user would, from writing questions to publishing, answering and
 * reading results. Each test opens a client on an address, works with visible labels, and then
 * checks what the page shows, which requests were sent or which rows the backend holds. Tests that
 * prepare data create the backend first and hand it to the client. Several clients can share one
 * backend, as when an editor publishes and a guest then answers.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { signIn } from '../../../backend/testing'
import { openClient } from '../../../test/client'
import { settle, until } from '../../../test/person'

type Client = Awaited<ReturnType<typeof openClient>>

/**
 * Finds the question by its text, so a test that changes the text has to ask for the new one.
 */
const answersOf = ({ backend }: Client, question: string) => {
  const { id } = backend.row('survey_questions', { question })
  return backend.rows('survey_answers').filter(({ question_id }) => question_id === id)
}

/**
 * Only fills in the form. The caller saves, because some tests change more fields first.
 */
async function write(client: Client, question: string, type: string) {
  await client.fill('Question', question)
  await client.choose('Type', type)
}

test('saves each tick of a scale once, even after a lost response', async () => {
  const client = await openClient('/survey/questions/add/3/Assessment')
  await write(client, 'How sure do you feel?', 'Scale')
  await client.click('Ticks from a range of numbers')
  await client.fill('Minimum', '0')
  await client.fill('Maximum', '10')
  // With a step of 0 the ticks would never get from 0 to 10. The form has to refuse it before
  // anything is sent, even the question itself.
  await client.fill('Step', '0')
  await client.click('Save')
  await client.see('a step above 0')
  expect(client.sent('POST', 'tapi/survey_questions')).toEqual([])

  // Steps of 4 from 0 give 0, 4 and 8. The maximum of 10 becomes a tick as well, although the last
  // step is then only 2.
  await client.fill('Step', '4')
  // The client cannot know whether the ticks were stored, so the user saves again. The check below
  // expects exactly four rows, and a second copy of a tick would fail it.
  client.loseResponse('POST', 'tapi/survey_answers')
  await client.click('Save')
  await client.see('This may not have been saved')
  await client.click('Save')
  await client.see('Question saved')
  expect(answersOf(client, 'How sure do you feel?')).toMatchObject(
    ['0', '4', '8', '10'].map((answer_text) => ({
      answer_text,
      scale_flag: true,
      min: 0,
      max: 10,
      interval: 4,
    })),
  )

  await client.click('Edit How sure do you feel?')
  // The button to edit a question disappears once that question is in the form. Filling in fields
  // earlier could change the wrong form.
  await until(() => !client.offers('Edit How sure do you feel?'), 'the question in the form')
  expect(await client.valueOf('Maximum')).toBe('10')
  // From 0 to 4 in steps of 4 leaves the ticks 0 and 4, so the rows for 8 and 10 have to go.
  await client.fill('Maximum', '4')
  await client.click('Save')
  await until(() => answersOf(client, 'How sure do you feel?').length === 2, 'the new ticks')
})

test('lists a question again when another one is edited instead', async () => {
  const client = await openClient('/survey/questions/add/3/Assessment')
  for (const question of ['Where is the kit?', 'Who is trained?']) {
    await write(client, question, 'Text')
    await client.click('Save')
    await until(() => client.offers(`Edit ${question}`), 'the question in the list')
  }
  await client.click('Edit Where is the kit?')
  await until(() => !client.offers('Edit Where is the kit?'), 'the question in the form')
  // The first question is still in the form and has not been saved. It has to return to the list,
  // and the second one has to leave it.
  await client.click('Edit Who is trained?')
  await until(() => client.offers('Edit Where is the kit?'), 'the first question in the list')
  expect(client.offers('Edit Who is trained?')).toBe(false)
})

test('keeps the previous answers when a save is interrupted, and replaces them when it succeeds', async () => {
  const backend = createBackend()
  const heading = { survey_id: 3, question: 'How loud is it?', question_type: 'Scale' }
  const { id: question_id } = backend.insert('survey_questions', heading)
  const range = { scale_flag: true, min: 1, max: 3, interval: 1 }
  for (const answer_text of ['1', '2', '3'])
    backend.insert('survey_answers', { question_id, question_type: 'Scale', answer_text, ...range })
  const client = await openClient(`/survey/questions/edit/${question_id}/General`, { backend })
  await client.see('Delete question')
  await client.fill('Maximum', '4')
  // Sorted by id as a number, so the checks do not depend on the order in which the backend keeps
  // its rows.
  const answers = () => answersOf(client, 'How loud is it?').toSorted((a, b) => Number(a.id) - Number(b.id))
  // One request for each kind of change in a save: removing an old answer, updating the question
  // and adding the new answers. Each fails in a round of its own, and every round starts from the
  // same three answers.
  const interruptions = [
    ['DELETE', `tapi/survey_answers/${answers()[0]!.id}`],
    ['PUT', `tapi/survey_questions/${question_id}`],
    ['POST', 'tapi/survey_answers'],
  ] as const
  for (const [method, address] of interruptions) {
    // Requests from earlier rounds are counted too, and their message may still be visible.
    // Waiting for one more request than before makes sure that this round has reached its failure.
    const tries = client.sent(method, address).length
    client.fail(method, address)
    await client.click('Save')
    await expect.poll(() => client.sent(method, address).length).toBeGreaterThan(tries)
    await client.see('Not saved')
    // The range is compared along with the texts. The maximum has to be 3 again, so a mix of old
    // and new answers does not pass.
    await expect
      .poll(answers)
      .toMatchObject(['1', '2', '3'].map((answer_text) => ({ answer_text, ...range })))
  }
  await client.click('Save')
  await client.at('/survey')
  // The first three answers have the same texts as before, but they need the new maximum of 4 as
  // well as the added one.
  expect(answers().map(({ answer_text, max }) => [answer_text, max])).toEqual(
    ['1', '2', '3', '4'].map((text) => [text, 4]),
  )
})

test('keeps the existing answers of a question, and sends new ones together', async () => {
  const client = await openClient('/survey/questions/edit/1/General')
  await client.see('Delete question')
  await client.fill('Marks', '5')
  await client.click('Add')
  // "Add" puts an empty row at the end, so the last input is the new one. Setting `value` from a
  // script does not fire an event, and Vue reads the text only when it hears `input`.
  const fields = document.querySelectorAll<HTMLInputElement>('.row-list input')
  fields[fields.length - 1]!.value = 'Only on Fridays'
  fields[fields.length - 1]!.dispatchEvent(new Event('input', { bubbles: true }))
  await client.click('Save')
  await client.at('/survey')

  expect(
    answersOf(client, 'How often do you eat in the canteen?').map((row) => [row.answer_text, row.marks]),
  ).toEqual([
    ['Every day', '5'],
    ['Now and then', '5'],
    ['Never', '5'],
    ['Only on Fridays', undefined],
  ])
  expect(client.sent('POST', 'tapi/survey_answers_multiple')).toHaveLength(1)
})

// Each row has the stored type, the type chosen in the form and the correct answer expected after
// saving. It survives as long as the type stays the same, and is cleared when a scale becomes a
// multiple choice.
test.each([
  ['Text', 'Text', 'Blue'],
  ['Multiple Choice', 'Multiple Choice', 'Blue'],
  ['Scale', 'Scale', 'Blue'],
  ['Scale', 'Multiple Choice', null],
])('after editing a %s question as %s, its correct answer is %j', async (type, next, correct_answer) => {
  const backend = createBackend()
  const question = { survey_id: 3, question: 'Which colour?', question_type: type }
  const { id: question_id } = backend.insert('survey_questions', question)
  const answer = { question_id, question_type: type, answer_text: 'Blue', correct_answer: 'Blue' }
  backend.insert('survey_answers', answer)
  const client = await openClient(`/survey/questions/edit/${question_id}/General`, { backend })
  await client.see('Delete question')
  // The new text gives all four cases a change to save, including those that keep their type.
  await client.fill('Question', 'Which colour suits it?')
  if (next !== type) await client.choose('Type', next)
  await client.click('Save')
  await client.at('/survey')
  expect(answersOf(client, 'Which colour suits it?')).toMatchObject([
    { correct_answer, select: correct_answer },
  ])
})

test('updates the correct answer when its text changes, and keeps given answers in the results', async () => {
  const client = await openClient('/survey/questions/edit/7/Feedback')
  await client.see('Delete question')
  await client.choose('Correct answer', 'Yes')
  // The field is emptied before the new text is entered, as happens when someone retypes an
  // answer. The choice of the correct answer has to outlast this moment and follow the text to
  // "Certainly".
  await client.fill('Answer', '')
  await client.fill('Answer', 'Certainly')
  await client.click('Save')
  await client.see('This question has been answered')
  // This confirms the question about saving. It is not the answer "Yes", which has just been
  // renamed in the form.
  await client.click('Yes')
  await client.at('/survey')
  expect(answersOf(client, 'Would you recommend it?')).toMatchObject([
    { answer_text: 'Certainly', correct_answer: 'Certainly' },
    { answer_text: 'No' },
  ])
  await client.goTo('/survey/results/2')
  // Answers already given keep the text "Yes" and are listed under it, so the renamed answer
  // starts at 0%.
  await client.see('0% Certainly 33% No 66% Yes')
})

test('keeps the people who already have a survey when it is published again', async () => {
  const backend = createBackend()
  const call = await signIn('Administrator', 'acme', backend)
  const change = (survey: object) => call('PUT', '/tapi/surveys/1', { survey })
  const before = backend.rows('surveys')[0]!.users as number[]
  const [first, ...others] = before
  // Takes the first person out before the page opens, so the page starts from a list that lacks
  // them.
  await change({ users: others, frequency: 'Multiple' })
  const client = await openClient('/survey/publish/1', { backend })
  await client.see(`${others.length} chosen, ${others.length} of them not in this list`)
  // In the meantime, a colleague adds someone to the survey.
  await change({ users: before })
  await client.click('Add')
  await client.see('Publised Successfully!')
  const stored = backend.rows('surveys')[0]!
  expect(stored).toMatchObject({ frequency: 'Multiple', view: true })
  // The page never showed this person. They can only be kept if saving compares its own list with
  // the one now stored. The length then rules out people who were lost or entered twice.
  expect(stored.users).toContain(first)
  expect(stored.users).toHaveLength(before.length)
})

test('keeps everyone who has a survey when the user adds another department', async () => {
  const client = await openClient('/survey')
  const { id, name, users } = client.backend.rows('surveys')[0]!
  await client.click(`Publish ${name}`)
  await client.choose('Department', 'Sales')
  await client.click('Publish')
  await client.see('Publised successfully')
  const { department_ids, ...stored } = client.backend.row('surveys', { id })
  expect(department_ids).toHaveLength(1)
  // Choosing a department without ticking anyone in it must not touch the users, so the list has
  // to be equal and not merely contain the same people.
  expect(stored.users).toEqual(users)
})

test('drops the people of a deselected department, except those who already have the survey', async () => {
  const backend = createBackend()
  const idOf = (name: string) => backend.row('users', { name }).id
  const call = await signIn('Administrator', 'acme', backend)
  await call('PUT', '/tapi/surveys/1', { survey: { users: [idOf('Lakshmi Menon')] } })
  const client = await openClient('/survey', { backend })
  await client.click('Publish Canteen')
  await client.choose('Department', 'Sales', 'Accounts')
  await client.choose('Users', 'Manoj Gupta', 'Meera Iyer')
  // Choosing a department that is already chosen deselects it. The person ticked from Sales goes
  // with it, the one from Accounts stays, and the only recipient so far stays although nobody
  // ticked them here.
  await client.choose('Department', 'Sales')
  await client.click('Publish')
  await client.see('Publised successfully')
  const users = ['Lakshmi Menon', 'Meera Iyer'].map(idOf)
  expect(backend.row('surveys', { id: 1 })).toMatchObject({ users })
})

test('keeps the people of a department that is deselected and selected again at once', async () => {
  const backend = createBackend()
  const call = await signIn('Administrator', 'acme', backend)
  await call('PUT', '/tapi/surveys/1', { survey: { users: [] } })
  let isSlow = false
  let answer = () => {}
  // A promise runs its function at once, so `answer` already holds the real resolver when the test
  // calls it.
  const slowAnswer = new Promise<void>((resolve) => (answer = resolve))
  const handle: typeof backend.handle = async (request) => {
    // Only the request for the people of a department is held back. The rest of the page keeps
    // working while it waits.
    if (isSlow && request.url.includes('users_gets/department')) await slowAnswer
    return backend.handle(request)
  }
  const client = await openClient('/survey', { backend: { ...backend, handle } })
  await client.click('Publish Canteen')
  await client.choose('Department', 'Sales')
  await client.choose('Users', 'Manoj Gupta')
  // Switched on after the first choice, so the person could be ticked from a list that loaded
  // normally.
  isSlow = true
  await client.choose('Department', 'Sales')
  // The first click deselects the department and the second selects it again. Both happen while
  // the list is still held back, so the tick must not be lost merely because the people are not
  // loaded yet.
  await client.choose('Department', 'Sales')
  answer()
  await until(() => client.offers('Publish'), 'the button "Publish"')
  await client.click('Publish')
  await client.see('Publised successfully')
  expect(backend.row('surveys', { id: 1 }).users).toContain(backend.row('users', { name: 'Manoj Gupta' }).id)
})

test('publishes a survey although its questions cannot be loaded', async () => {
  // With this option the questions cannot be loaded, which differs from having none. For the same
  // survey with an empty list, publishing is refused in a test further down.
  const backend = createBackend({ withProposals: false })
  const client = await openClient('/survey/publish/3', { backend })
  await client.choose('Department', 'Sales')
  await client.click('Manoj Gupta')
  await client.click('Add')
  await client.see('Publised Successfully!')
  const { id } = backend.row('users', { name: 'Manoj Gupta' })
  expect(backend.row('surveys', { id: 3 })).toMatchObject({ publish: true, users: [id] })
})

test('selects uploaded customers for the survey if they have a valid email address', async () => {
  const backend = createBackend()
  const client = await openClient('/survey', { backend })
  const open = async (survey: unknown) => {
    await client.click(`Publish ${survey}`)
    await client.choose('Audience', 'Customer')
    await client.click('Add customers from a workbook')
    await client.choose('Frequency', 'Multiple')
  }
  // The rows are joined into a CSV file, which the field for workbooks accepts too.
  const upload = async (...rows: string[]) => {
    const file = new File([rows.join('\n')], 'guests.csv', { type: 'text/csv' })
    await client.attach('Excel workbook', file)
    await client.click('Upload')
  }
  const guests = [
    'Name,Email,Country,State,City,Billing Country,Address Line 1,Remarks',
    'Aurum,desk@aurum.co,India,maharashtra,Pune,IN,4 Dock Road,New',
    'Hill Top,nowhere,Atlantis,Maharashtra',
    'Sunrise Towers,office@sunrise.co',
    'Aurum,sales@aurum.co',
  ]
  const [first, , empty] = backend.rows('surveys')
  await open(empty!.name)
  await upload(...guests)
  await client.see('This survey has no questions yet')
  // The survey is checked before the upload, so no customers are left behind for a survey that
  // cannot be sent.
  expect(client.sent('POST', 'tapi/customer')).toEqual([])
  await client.click('Cancel')

  await open(first!.name)
  await upload('Guest', 'Aurum')
  await client.see('The workbook needs a column "Name".')
  await upload(...guests)
  await client.see('Without a usable email address, so not ticked (1): Hill Top')
  await client.see('Already in the list, but not ticked (1): Sunrise Towers')
  await client.see('Columns not imported: Remarks')
  await client.missAfterwards('The workbook needs a column')
  // The stored customer has to hold the codes from the lists of places, not the names in the file.
  // "IN" is a code already and stays as it is.
  const state = backend.row('states', { name: 'Maharashtra' }).code
  expect(backend.row('customer', { name: 'Aurum' })).toMatchObject({
    country: 'IN',
    state,
    city: backend.row('cities', { name: 'Pune' }).code,
    address_1: '4 Dock Road',
    billing_details: [{ billing_country: 'IN' }],
  })
  // A country that is not in the list is kept as written, so the text from the workbook is not
  // lost.
  expect(backend.row('customer', { name: 'Hill Top' })).toMatchObject({ country: 'Atlantis' })
  await client.click('OK')
  await client.at(`/customer/survey/${first!.id}/Customer/Multiple`)
  // Only the two customers named "Aurum" are ticked. The one without a usable address and the one
  // that existed before are not.
  await client.see('Send to 2')
  await client.click('Send to 2')
  await client.click('Send')
  await client.see('2 customers got the survey')
  const asked = backend.rows('survey_campaigns').slice(-2)
  // Sorted, because the order in which the two were sent does not matter.
  expect(asked.map(({ email }) => email).toSorted()).toEqual(['desk@aurum.co', 'sales@aurum.co'])
})

test('does not send a survey that has ended', async () => {
  const backend = createBackend()
  const call = await signIn('Administrator', 'acme', backend)
  await call('PUT', '/tapi/surveys/1', { survey: { to_date: '2020-12-31' } })
  const client = await openClient('/survey', { backend })
  await client.click('Publish Canteen')
  await client.choose('Audience', 'Customer')
  await client.click('One person by name and email')
  await client.fill('Name', 'Ila')
  await client.fill('E-mail', 'ila@sunrise.co')
  await client.click('Send')
  await client.see('This survey ended on 31-12-2020.')
  await client.click('Cancel')
  // The same survey is tried again through the page for choosing customers, since each way of
  // sending has to refuse it by itself.
  await client.goTo('/customer/survey/1/Customer/Once')
  await client.click('Select Sunrise Towers')
  await client.click('Send to 1')
  await client.click('Send')
  await client.see('This survey ended on 31-12-2020.')
  // A request to either address would mean that someone was asked, so both have to be unused.
  expect(client.sent('POST', 'tapi/survey_customer_uploads')).toEqual([])
  expect(client.sent('POST', 'tapi/survey_campaigns')).toEqual([])
})

test('shows the last day of an extended survey, and saves it as the extended one', async () => {
  const backend = createBackend()
  const call = await signIn('Administrator', 'acme', backend)
  const { to_date } = backend.rows('surveys')[0]!
  const survey = { extended_flag: 1, extended_date: '2099-03-31' }
  await call('PUT', '/tapi/surveys/1', { survey })
  const client = await openClient('/survey/edit/1', { backend })
  await expect.poll(() => client.valueOf('To date')).toBe('31-03-2099')
  await client.click('Update')
  await client.at('/survey')
  // The form shows one last day, but an extended survey stores it in `extended_date`. The original
  // `to_date` has to stay as it was, even though the user saved the form.
  expect(backend.rows('surveys')[0]).toMatchObject({ to_date, extended_date: '2099-03-31' })
})

test('ignores questions of other surveys in the response', async () => {
  const backend = createBackend()
  // Taken out before `handle` is replaced. Otherwise the new function would call itself without
  // end.
  const { handle } = backend
  backend.handle = async (request) => {
    const answer = await handle(request)
    // Other requests pass unchanged. Only the list of questions gets an extra row, which belongs
    // to survey 2 while the page shows survey 1.
    if (!request.url.includes('tapi/survey_questions?')) return answer
    const { data } = JSON.parse(String(answer.body))
    const other = { id: 99, survey_id: 2, question: 'Of another survey?', question_type: 'Text' }
    return { ...answer, body: JSON.stringify({ data: [...data, other] }) }
  }
  const client = await openClient('/survey/answer_preview/1', { backend })
  // Waits for a question of this survey first. On a page that is still loading, the next check
  // would pass without proving anything.
  await client.see('How often do you eat in the canteen?')
  expect(client.reads('Of another survey?')).toBe(false)
})

test('does not publish a survey without questions', async () => {
  const client = await openClient('/survey/publish/3')
  await client.choose('Department', 'Sales')
  await client.click('Manoj Gupta')
  await client.click('Add')
  await client.see('This survey has no questions yet')
  expect(client.sent('PUT', 'tapi/surveys/3')).toEqual([])
})

test('leads from a new survey to its questions, until the user opens another page', async () => {
  const client = await openClient('/survey/add')
  const add = async (name: string) => {
    await client.fill('Name', name)
    await client.choose('Type', 'Feedback')
    await client.click('Add')
    await client.at('/survey')
    await client.see('Survey added')
    return client.backend.row('surveys', { name }).id
  }
  const id = await add('Lockers')
  await client.click('Add questions')
  // The address carries the type chosen in the form as well as the id of the new survey.
  await client.at(`/survey/questions/add/${id}/Feedback`)
  await client.goTo('/survey/add')
  await add('Parking')
  // This opens the questions from the list and not from the message, which has to disappear all
  // the same.
  await client.click('Questions Parking')
  await client.missAfterwards('Survey added')
})

test('lets someone without an account answer once, through the link in the email', async () => {
  const backend = createBackend()
  // Stores a question with its possible answers. A text question is given none.
  const ask = (question: string, question_type: string, ...texts: string[]) => {
    const { id } = backend.insert('survey_questions', { survey_id: 3, question, question_type })
    texts.forEach((answer_text) => backend.insert('survey_answers', { question_id: id, answer_text }))
  }
  ask('Where is the kit?', 'Single Choice', 'At the gate', 'In the office')
  ask('How sure are you?', 'Scale', 'Not at all', 'Very')
  ask('What is missing in it?', 'Text')

  const editor = await openClient('/survey/publish/3', { backend })
  await editor.choose('Department', 'Sales')
  await editor.click('Manoj Gupta')
  await editor.click('Add')
  await editor.see('Publised Successfully!')
  await editor.click('ok')
  await editor.at('/survey')

  const { link } = backend.rows('mails').at(-1)!.parameters as { link: string }
  // The guest is not signed in and has nothing but the link from the last email.
  const guest = await openClient(link, { as: null, backend })
  await guest.see('Where is the kit?')
  await guest.click('Save')
  await guest.see('Answer at least one question first.')
  await guest.click('In the office')
  await guest.fill('What is missing in it?', 'Plasters')
  await guest.click('Save')
  await guest.see('Question 2 has no answer yet')
  // Saving with a gap brings up a question first. Cancelling returns to the form with the other
  // answers intact, as the results below show.
  await guest.click('Cancel')
  const slider = document.querySelector('[role="slider"]')!
  // The Home key moves a slider to its first tick, here "Not at all". Until it is moved, the scale
  // counts as unanswered, although it already shows a position.
  slider.dispatchEvent(new KeyboardEvent('keydown', { key: 'Home', bubbles: true }))
  // The guest saves only once more and still sees success. Exactly three results have to be
  // stored, so the lost response must not lead to a second set.
  guest.loseResponse('POST', 'tapi/survey_answer_results')
  await guest.click('Save')
  await guest.see('Your answers have been saved')
  await guest.missAfterwards('Answer at least one question first.')
  const given = backend.rows('survey_answer_results').filter(({ survey_id }) => survey_id === 3)
  expect(given.map(({ result }) => result)).toEqual(['In the office', 'Not at all', 'Plasters'])

  const again = await openClient(link, { as: null, backend })
  await again.see('You have already answered this survey')
  // The code in the link belongs to survey 3. With the number of another survey it must not open
  // that one.
  const other = await openClient(link.replace('survey_id=3', 'survey_id=1'), { as: null, backend })
  await other.see('This link is not valid')
})

test('says that a survey cannot be answered if its link is valid, but its questions are not available', async () => {
  const backend = createBackend({ withProposals: false })
  // Inserted directly, because publishing is not what is tested here. The guest only needs a code
  // that the backend knows for survey 3.
  const { link_code } = backend.insert('survey_campaigns', { survey_id: 3, link_code: 'kQ7' })
  const link = `/survey_answer_customer_result?survey_id=3&link_code=${link_code}&sub_domain=acme`
  const guest = await openClient(link, { as: null, backend })
  await guest.see('This survey cannot be answered here.')
  const other = await openClient(link.replace('survey_id=3', 'survey_id=1'), { as: null, backend })
  await other.see('This link is not valid')
})

test('shows who was asked although the list for another audience cannot be loaded', async () => {
  const backend = createBackend()
  const { id } = backend.rows('surveys').find(({ flag }) => flag === 'Employee')!
  const name = String(backend.row('surveys', { id }).name)
  const client = await openClient('/survey', { backend })
  // The survey is for employees, so the list of customers and vendors is the one that may be
  // refused. The employees still have to appear.
  client.fail('GET', 'tapi/survey_campaign/bySurvey', 403)
  await (await client.beside(name)).click('Assignees')
  await client.see('Not Completed')
})

test('keeps the answer on a scale when the user scrolls the page from there', async () => {
  const client = await openClient('/survey/answer_preview/2')
  await client.see('A little')
  const ticks = document.querySelector('.v-slider-track')!
  // The slider reports the position of its tick, counted from 0, and not the text beside it.
  const chosen = () => document.querySelector('[role=slider]')!.getAttribute('aria-valuenow')
  const touch = (clientX: number, ...events: string[]) => {
    const touches = [{ clientX }]
    for (const type of events) {
      // A plain event has no touches, so they are attached by hand for the slider to read.
      const event = new Event(type, { bubbles: true })
      ticks.dispatchEvent(Object.assign(event, { touches, changedTouches: touches }))
    }
    return settle()
  }
  // Without a layout, 0 is the first tick and everything else the last one.
  await touch(9, 'pointerdown', 'touchstart', 'pointerup', 'touchend')
  // When a browser starts to scroll, it takes the touch over and sends `pointercancel`. The touch
  // at 0 would choose the first tick, but the scale has to stay at 2.
  await touch(0, 'pointerdown', 'touchstart', 'pointercancel', 'touchmove', 'touchend')
  expect(chosen()).toBe('2')
  // The same touch without the cancellation does move the scale, so the check above did not pass
  // merely because touches at 0 are ignored.
  await touch(0, 'pointerdown', 'touchstart', 'pointerup', 'touchend')
  expect(chosen()).toBe('0')
})

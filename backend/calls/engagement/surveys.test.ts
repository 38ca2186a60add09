/*
 * Sends requests to a new backend in each test, then reads its tables directly to see what was
 * stored. The first test follows a customer's link from the mail to the saved answer. The others
 * sign in as an administrator and check which multiple-choice and text answers are accepted.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../backend'
import { caller, signIn } from '../../testing'

test('lets a customer answer only the survey of their link, and only once', async () => {
  const backend = createBackend()
  const call = await signIn('Administrator', 'acme', backend)
  const survey_campaign = { survey_id: 1, customer_id: 1, email: 'office@sunrise.co', type: 'Customer' }
  expect((await call('POST', '/tapi/survey_campaigns', { survey_campaign })).status).toBe(200)
  const sent = await call('GET', '/tapi/survey_trigger/office%40sunrise.co/1/1/1/North%20Plant')
  expect(sent.status).toBe(200)

  // The link is a path without a host, so `new URL` needs a base to parse it.
  const { link } = backend.rows('mails').at(-1)!.parameters as { link: string }
  const { searchParams } = new URL(link, 'http://acme.localhost')
  const code = searchParams.get('link_code')
  const guest = caller(backend)
  const status = async (address: string) => (await guest('GET', `/tapi/${address}`)).status

  expect(await status(`surveys/1?link_code=${code}&sub_domain=acme`)).toBe(200)
  expect(await status(`surveys/2?link_code=${code}&sub_domain=acme`)).toBe(403)
  // The code is looked up in the records of the named subdomain, and acme's code has no campaign
  // under orchid.
  expect(await status(`surveys/1?link_code=${code}&sub_domain=orchid`)).toBe(403)
  expect(await status('surveys/1?link_code=null&sub_domain=acme')).toBe(403)
  expect(await status(`users?link_code=${code}&sub_domain=acme`)).toBe(401)

  const [question] = backend.rows('survey_questions')
  const answer = () =>
    guest('POST', `/tapi/survey_answer_results?link_code=${code}&sub_domain=acme`, {
      survey_answer_result: [{ survey_id: 1, question_id: question!.id, result: 'Never', user_id: 1 }],
    })
  // The first answer raises the campaign's count to 1. The second would make it 2, which needs a
  // survey with the frequency 'Multiple'.
  expect((await answer()).status).toBe(200)
  expect((await answer()).status).toBe(422)
  // The `user_id: 1` that was sent is not used: the stored value comes from the campaign, which
  // belongs to a customer.
  expect(backend.rows('survey_answer_results').at(-1)).toMatchObject({ result: 'Never', user_id: null })
  const asked = await call('GET', '/tapi/survey_campaign/bySurvey?survey_id=1&entity_id=1')
  expect(asked.body.data).toMatchObject([{ name: 'Sunrise Towers', completed: 1 }])
})

test('saves several choices for one question, but not the same choice twice', async () => {
  const backend = createBackend()
  const call = await signIn('Administrator', 'acme', backend)
  const { id, survey_id } = backend.row('survey_questions', { question_type: 'Multiple Choice' })
  const users = [backend.row('users', { email: 'asha@acme.co' }).id]
  // Answering needs a published survey that lists the user. 'Multiple' lets the second submission
  // below get as far as the check for repeated choices, instead of failing because the survey was
  // already answered.
  await call('PUT', `/tapi/surveys/${survey_id}`, { survey: { users, publish: true, frequency: 'Multiple' } })
  const answer = async (...results: string[]) =>
    (
      await call('POST', '/tapi/survey_answer_results', {
        survey_answer_result: results.map((result) => ({ survey_id, question_id: id, result })),
      })
    ).status
  expect(await answer('Salads', 'Soups')).toBe(200)
  expect(backend.rows('survey_answer_results').slice(-2)).toMatchObject([
    { question_id: id, result: 'Salads' },
    { question_id: id, result: 'Soups' },
  ])
  expect(await answer('Salads', 'Salads')).toBe(422)
})

test('accepts any answer to a question that now asks for text, although its choices are still saved', async () => {
  const backend = createBackend()
  const call = await signIn('Administrator', 'acme', backend)
  const { id, survey_id } = backend.row('survey_questions', { question_type: 'Single Choice' })
  await call('PUT', `/tapi/survey_questions/${id}`, { survey_question: { question_type: 'Text' } })
  const survey_answer_result = [{ survey_id, question_id: id, question_type: 'Text', result: 'On Mondays' }]
  expect((await call('POST', '/tapi/survey_answer_results', { survey_answer_result })).status).toBe(200)
})

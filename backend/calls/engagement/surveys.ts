/*
 * Takes surveys from invitation to results, with one set of calls for signed-in users and one for
 * people who arrive by an emailed link. A campaign row ties a survey to a respondent and holds the
 * link code and the `count` of submissions. `invite` sets the code and writes the mail, and
 * `linked` finds the row again by that code. Both answering calls end in `storeAnswers`, which
 * checks and saves the rows and raises the count. `shares` turns saved answers into percentages,
 * grouping them by the `answering` key that `storeAnswers` writes.
 */
import { randomBytes } from 'node:crypto'
import type { Call, Calls, GuestCall, GuestCalls } from '../../engine/call'
import { toMoment, toUtcDay } from '../../engine/dates'
import { present } from '../../engine/present'
import type { Records } from '../../engine/records'
import { Refusal } from '../../engine/refusal'
import { checkReader, checkRight, visibleRow, visibleRows } from '../../engine/scope'
import type { Row } from '../../engine/table'
import { folded, same, toBoolean, toIds } from '../../engine/values'
import { writeMail } from '../../mechanisms/outbox'
import { plainCall } from '../../mechanisms/plain'
import { addRow, removeRow, sentRows } from '../../mechanisms/write'
import { findTable } from '../../tables'

const surveys = findTable('surveys')
const campaigns = findTable('survey_campaigns')
const results = findTable('survey_answer_results')

/** Surveys, their recipients and the answers. Each recipient has a row in `survey_campaigns`. */
export const surveyCalls: Calls = {
  'GET surveys': (call) => {
    const { data } = plainCall(call, surveys) as { data: Row[] }
    // Indexes this user's counts by survey id, so that the campaigns are not searched again for
    // each survey in the list.
    const counts = new Map(
      call.records
        .holding('survey_campaigns', 'user_id', call.user.id)
        .map((row) => [row.survey_id, row.count]),
    )
    return {
      data: data.map((row) => ({
        ...row,
        publish: toBoolean(row.publish) ? 1 : 0,
        answer_count: counts.get(row.id) ?? 0,
      })),
    }
  },
  'GET surveys/:id': (call) => {
    const row = visibleRow(call, surveys, call.path.id)
    const answer_count = campaignOf(call, row)?.count ?? 0
    return { data: { ...present(call.records, surveys, row), answer_count } }
  },
  'PUT surveys/:id': (call) => {
    const answer = plainCall(call, surveys, call.path.id)
    // This must follow the save, because `askUsers` reads the stored survey and its `users`,
    // including those changed by this request.
    if (toBoolean(call.query.one('mail_flag'))) askUsers(call.records, call.path.id)
    return answer
  },
  'DELETE survey_questions/:id/:type': (call) => {
    removeRow(call, findTable('survey_questions'), call.path.id)
    return { data: null }
  },

  'GET survey_assigned_employee': (call) => ({
    data: asked(call)
      .filter(({ user_id }) => user_id)
      .map((row) => ({ ...respondent(call.records, row), count: row.count ?? 0 })),
  }),
  'GET survey_campaign/bySurvey': (call) => ({
    data: asked(call)
      .filter(({ user_id }) => !user_id)
      .map((row) => ({ ...respondent(call.records, row), completed: row.count ? 1 : 0 })),
  }),
  'DELETE survey_campaigns/:id': (call) => {
    removeRow(call, campaigns, call.path.id)
    return { data: null }
  },

  'POST survey_customer_uploads': (call) => {
    const row = addRow(call, findTable('survey_customer_uploads'), call.body)
    const { name, email, survey_id } = row
    checkRight(call, surveys, 'edit_screen')
    // The campaign has neither `user_id` nor `customer_id`, so it carries its own name for
    // `respondent` to show.
    invite(call.records, call.records.insert('survey_campaigns', { name, email, survey_id }))
    return { data: present(call.records, findTable('survey_customer_uploads'), row) }
  },
  // Although this is a GET, it emails the survey to a customer who has already been added to it.
  'GET survey_trigger/:email/:customer_id/:survey_id/:entity_id/:entity_name': (call) => {
    const { survey_id, customer_id } = call.path
    checkRight(call, surveys, 'edit_screen')
    const row = call.records
      .holding('survey_campaigns', 'customer_id', customer_id)
      .find((campaign) => same(campaign.survey_id, survey_id))
    if (!row) throw new Refusal(422, 'This customer has not been invited to the survey.')
    invite(call.records, row)
    return { data: null }
  },

  'POST survey_answer_results': (call) => {
    const rows = sentRows(results, call.body)
    // The first row names the survey for the whole request. `storeAnswers` refuses later rows
    // whose question belongs to another survey.
    const survey = visibleRow(call, surveys, rows[0]?.survey_id)
    if (!toBoolean(survey.publish) || !toIds(survey.users).includes(call.user.id))
      throw new Refusal(403, 'This survey is not open to you.')
    const { id: user_id, record } = call.user
    // `storeAnswers` needs a campaign to count on and to tie the answers to, so a listed user
    // without one gets it here, with no mail sent.
    const campaign =
      campaignOf(call, survey) ??
      call.records.insert('survey_campaigns', { survey_id: survey.id, user_id, email: record.email })
    storeAnswers(call.records, survey, campaign, rows)
    return { data: null }
  },

  'GET getsurvey_results_view': (call) => {
    checkReader(call, 'SCN_SURVEY SCN_SURVEY_REPORTS SCN_WLKN_FEEDBACK_RPRT')
    const id = call.query.one('survey_id')
    // The id '0' selects the feedback questions instead of a survey. No survey id is passed on, so
    // `shares` does not narrow the questions to one survey.
    if (id === '0') return { data: shares(call, 'feedback_question', 'feedback_answer', FEEDBACK) }
    const survey = visibleRow(call, surveys, id)
    return { data: shares(call, 'survey_questions', 'survey_answers', SURVEY, survey.id) }
  },
}

/**
 * Calls for people who open a survey from its email, without signing in. Their link opens only this survey.
 */
export const surveyLinkCalls: GuestCalls = {
  'GET surveys/:id': (call) => {
    const { survey, campaign } = linked(call, call.path.id)
    // Fields are picked by name, so a column added to the survey table does not reach guests until
    // it is listed here.
    const { id, name, description, to_date, extended_flag, extended_date, frequency } = survey
    const answer_count = campaign.count ?? 0
    return { data: { id, name, description, to_date, extended_flag, extended_date, frequency, answer_count } }
  },
  'GET survey_questions': (call) => {
    const { records, survey } = linked(call, call.query.one('survey_id'))
    const questions = records.where('survey_questions', { survey_id: survey.id, active: true })
    return {
      data: questions.map(({ id, question, question_type }) => ({
        id,
        question,
        question_type,
        answer_text: records.holding('survey_answers', 'question_id', id).map((row) => row.answer_text),
      })),
    }
  },
  'POST survey_answer_results': (call) => {
    const rows = sentRows(results, call.body)
    const { records, survey, campaign } = linked(call, rows[0]?.survey_id)
    storeAnswers(records, survey, campaign, rows)
    return { data: null }
  },
}

/**
 * Finds the campaign behind a link and refuses it if the requested survey is not the campaign's
 * own: a code sent for survey 1 gives 403 with survey 2. Callers must go on with the returned
 * `records`, which belong to the subdomain named in the link.
 */
function linked({ query, recordsOf }: GuestCall, id: unknown) {
  const records = recordsOf(query.one('sub_domain') ?? '')
  const code = query.one('link_code')
  const campaign = records.all('survey_campaigns').find(({ link_code }) => link_code === code)
  if (!campaign || !same(campaign.survey_id, id)) throw new Refusal(403, 'This link is not valid.')
  return { records, campaign, survey: records.need('surveys', id) }
}

/**
 * Gives undefined if the user has no campaign for the survey. Reading a survey then shows a count
 * of 0, while answering creates the row.
 */
const campaignOf = ({ records, user }: Call, survey: Row) =>
  records.holding('survey_campaigns', 'user_id', user.id).find((row) => row.survey_id === survey.id)

const asked = (call: Call) => {
  call.query.passOver('entity_id')
  const { id } = visibleRow(call, surveys, call.query.one('survey_id'))
  return call.records.where('survey_campaigns', { survey_id: id })
}

/**
 * Prefers the current name of the user or customer to the one saved in the campaign. The type
 * falls back to the survey's `flag`, and the date to the time the row was inserted.
 */
function respondent(records: Records, row: Row) {
  const person = records.get('users', row.user_id) ?? records.get('customer', row.customer_id)
  return {
    id: row.id,
    name: person?.name ?? row.name,
    email: row.email,
    type: row.type ?? records.get('surveys', row.survey_id)?.flag,
    assigned_date: row.assigned_date ?? row.inserted_at,
  }
}

/**
 * Emails a survey to those of its users who have not been invited yet. Users who were removed from it lose
 * their invitation, unless they have answered.
 */
function askUsers(records: Records, id: unknown) {
  const survey = records.need('surveys', id)
  // Starts with everyone who should be invited. The loop crosses off those who already have a row,
  // and the rest are new. With users 1, 2 and 3 and rows for 2 and 5, the row of 5 goes if it has
  // no count, and 1 and 3 get a mail.
  const users = new Set(toIds(survey.users))
  for (const row of records.where('survey_campaigns', { survey_id: survey.id })) {
    // Rows without a user belong to customers or uploaded recipients and must stay, whatever
    // `users` holds.
    if (!row.user_id) continue
    // `delete` returns false for an id that is not in the set, so one call both crosses off an
    // invited user and detects a removed one. A second row for the same user is also removed if it
    // has no count.
    if (!users.delete(Number(row.user_id)) && !row.count) records.remove('survey_campaigns', row.id)
  }
  for (const user_id of users) {
    const { email } = records.need('users', user_id)
    invite(
      records,
      records.insert('survey_campaigns', { survey_id: survey.id, user_id, email, type: 'Employee' }),
    )
  }
}

/** Emails the link to a survey. */
function invite(records: Records, { id, survey_id, email, user_id, link_code }: Row) {
  // An existing code is kept, so links in earlier mails still work after the survey is sent again.
  // A new one has 24 random bytes, written as 32 characters that need no escaping in a URL.
  const code = String(link_code ?? randomBytes(24).toString('base64url'))
  records.update('survey_campaigns', id, { link_code: code, assigned_date: toMoment(records.now) })
  const page = user_id ? 'survey_answer_employee_result' : 'survey_answer_customer_result'
  const query = new URLSearchParams({
    survey_id: String(survey_id),
    link_code: code,
    sub_domain: String(records.where('clients', { place: records.tenant })[0]?.sub_domain),
  })
  const survey = records.need('surveys', survey_id).name
  writeMail(records, { kind: 'survey', to: [email], parameters: { survey, link: `/${page}?${query}` } })
}

/** Saves the answers of one respondent. Each call counts as one completed survey. */
export function storeAnswers(
  records: Records,
  survey: Row,
  campaign: Row,
  rows: readonly Record<string, unknown>[],
) {
  const end = toBoolean(survey.extended_flag) ? survey.extended_date : survey.to_date
  // The end day itself is still open, as only a later day is refused, and without an end date
  // there is no limit. The days are compared as text, so both must be written year first, as in
  // '2030-01-02' > '2030-01-01'.
  if (end && toUtcDay(records.now) > String(end)) throw new Refusal(422, 'This survey has ended.')
  // The number this submission will have: a campaign with no count yet gives 1.
  const count = Number(campaign.count ?? 0) + 1
  if (survey.frequency !== 'Multiple' && count > 1)
    throw new Refusal(422, 'You have already answered this survey.')
  const given = new Set<string>()
  for (const { question_id, question_type, result } of rows) {
    const question = records.get('survey_questions', question_id)
    // An unknown question gives undefined here, which differs from the survey id, so it is refused
    // as well.
    if (question?.survey_id !== survey.id)
      throw new Refusal(422, 'A question does not belong to this survey.')
    // Each choice ticked in a multiple-choice question has its own row.
    const answer =
      question.question_type === 'Multiple Choice' ? `${question.id} ${result}` : `${question.id}`
    // For a multiple-choice question 7, 'Salads' twice gives the key '7 Salads' twice and is
    // refused, while 'Soups' gives '7 Soups'. For other types the key is just '7', so a second row
    // is refused whatever its result.
    if (given.has(answer)) throw new Refusal(422, 'A question has been answered twice.')
    given.add(answer)
    // The stored type decides, not the `question_type` sent with the answer, so a sender cannot
    // avoid this check by claiming 'Text'.
    if (question.question_type !== 'Text' && !isOnOffer(records, question_id, result))
      throw new Refusal(422, 'An answer is not among the choices of its question.')
    // `answering` joins the campaign and the number of the submission: the second one of campaign
    // 12 gets '12/2' in all its rows.
    records.insert('survey_answer_results', {
      survey_id: survey.id,
      entity_id: survey.entity_id,
      question_id: Number(question_id),
      question_type,
      result,
      user_id: campaign.user_id ?? null,
      survey_campaigns_id: campaign.id,
      answering: `${campaign.id}/${count}`,
    })
  }
  // Comes last, so a refused submission does not use up the respondent's only attempt.
  records.update('survey_campaigns', campaign.id, { count })
}

/** Whether a question accepts an answer. If it offers options to choose from, only those are accepted. */
function isOnOffer(records: Records, question: unknown, result: unknown): boolean {
  const offered = records
    .holding('survey_answers', 'question_id', question)
    .filter(({ scale_flag }) => !toBoolean(scale_flag))
    .flatMap(({ answer_text }) => (folded(answer_text) ? folded(answer_text) : []))
  // The result may be one value or an array. Blank values are dropped, and `every` is true for an
  // empty list, so a blank result is accepted.
  const given = [result].flat().map(folded).filter(Boolean)
  return offered.length === 0 || given.every((text) => offered.includes(text))
}

/** The table that holds the answers, and the field with the same value in answers given together. */
const SURVEY = { table: 'survey_answer_results', together: 'answering' }
const FEEDBACK = { table: 'feedback_answer_result', together: 'walkins_id' }

/**
 * Returns one row for a text question, with all its answers in `text_arr`, and otherwise one row
 * for each distinct choice. Shares are of submissions, not of ticks, so those of a multiple-choice
 * question can add up to more than 100.
 */
function shares(call: Call, questions: string, answers: string, given: typeof SURVEY, survey?: number) {
  const { records } = call
  return visibleRows(call, findTable(questions))
    .filter((row) => row.active !== false && (!survey || row.survey_id === survey))
    .flatMap(({ id, question, question_type }): Record<string, unknown>[] => {
      const all = records.holding(given.table, 'question_id', id).filter(({ result }) => result)
      const common = { question_id: id, question, question_type, text_arr: null }
      if (question_type === 'Text') {
        const text_arr = all.length ? all.map(({ result }) => result) : null
        return [{ ...common, answer_text: '', percentage: null, text_arr }]
      }
      // Rows '12/1' Salads, '12/1' Soups and '13/1' Salads come from 2 submissions, which gives
      // Salads 100 and Soups 50.
      const people = new Set(all.map((row) => row[given.together])).size
      const offered = records.holding(answers, 'question_id', id).map((row) => String(row.answer_text))
      // Answers stay in the results even if their text is no longer offered.
      const answered = all.flatMap(({ result }) => [result].flat().map(String))
      return [...new Set([...offered, ...answered])].map((answer_text) => {
        const chosen = all.filter(({ result }) => [result].flat().map(String).includes(answer_text))
        // Rounds to two decimals: 1 of 3 gives 3333 and then 33.33. Null stands for a question
        // without answers, where there is nothing to divide by.
        const percentage = people ? Math.round((chosen.length / people) * 10_000) / 100 : null
        return { ...common, answer_text, percentage }
      })
    })
}

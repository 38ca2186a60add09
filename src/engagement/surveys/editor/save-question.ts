import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { sameValues, matchingRows, isBlank, sameId, type Id } from '@/kit/values/ids'
import { hasNoAnswers } from '../../questions/answering'
import { isRanged, type FormRow, type QuestionType } from '../../questions/question'
import { ticksOf } from '../../questions/scale-ticks'
import { deleteStored } from '../delete-stored'
import { readQuestions } from '../read-questions'
import { adoptStored } from './adopt-stored'
import {
  answerDetails,
  answersInForm,
  blankQuestion,
  formRow,
  inOrder,
  type StoredAnswer,
  type SurveyQuestionForm,
} from './survey-question'

/** A question in its form. */
export interface QuestionAtWork {
  survey: Id
  /** None until it is stored. */
  id: Id | null
  form: SurveyQuestionForm
  /** Its stored answers all give way to those of the form, as ticks from a range do. */
  isRewritten: boolean
  /** Answers that a save has taken away and not yet replaced. */
  former: StoredAnswer[]
  /** Answers were being written when something failed: there may be some of which the form knows nothing. */
  mayBeSaved: boolean
  create: ReturnType<typeof questionCreator>
}

export const newQuestion = (survey: Id): QuestionAtWork => ({
  survey,
  id: null,
  form: blankQuestion(),
  isRewritten: false,
  former: [],
  mayBeSaved: false,
  create: questionCreator(survey),
})

const writer = () => ({
  created_by: session.text('USER_ID'),
  active: true,
  entity: session.text('ENTITY_ID'),
})

const heading = ({ survey, form: { question, question_type } }: QuestionAtWork) => ({
  question_type,
  question,
  survey_id: survey,
})

const changeHeading = (id: Id, sent: ReturnType<typeof heading>) =>
  $tenant.put(path`survey_questions/${id}`, {
    survey_question: { ...sent, updated_by: session.text('USER_ID') },
  })

const questionCreator = (survey: Id) =>
  createOnce({
    find: async (sent: ReturnType<typeof heading>) =>
      (await readQuestions(survey)).filter(
        (stored) => hasNoAnswers(stored) && sameValues(stored, sent, 'question', 'question_type'),
      ),
    known: () => [],
    create: async (sent) =>
      (
        await $tenant.post<{ data: { id: Id } }>('survey_questions', {
          survey_question: { ...sent, ...writer() },
        })
      ).data.data,
    change: ({ id }, sent) => changeHeading(id, sent),
  })

export const readAnswers = async (question: Id) =>
  matchingRows(
    listOf<StoredAnswer>(
      await $tenant.get('get_survey_answer_edit', {
        params: { entity: session.text('ENTITY_ID'), question_id: question },
      }),
    ),
    { question_id: question },
  )

export const deleteAnswer = (row: FormRow) => deleteStored(path`survey_answers/${row.value_id}`)

/**
 * Stores a question and its answers, one after the other so that their ids follow the order of the form. New answers go
 * out "each" by itself with marks and correct answer, or "together" without them. What has been stored is noted in the
 * form: another try repeats nothing. Where it breaks off, respondents still have the former answers to choose from.
 */
export async function saveQuestion(work: QuestionAtWork, fresh: 'each' | 'together'): Promise<void> {
  const { form } = work
  const ticks = isRanged(form) ? ticksOf(form) : null
  work.isRewritten ||= ticks !== null
  try {
    if (work.isRewritten) await takeAnswersAway(work)
    else if (work.mayBeSaved) adoptStored(form.answer_details, (await readAnswers(work.id!)).map(formRow))
    await storeHeading(work)
    if (ticks) form.answer_details = ticks.map((value) => ({ value }))
    work.mayBeSaved = true
    await storeAnswers(work, ticks ? 'each' : fresh)
    work.mayBeSaved = false
    work.former = []
  } catch (error) {
    await putBack(work).catch((reason: unknown) => logFailure('Former answers', reason))
    throw error
  }
}

async function takeAnswersAway(work: QuestionAtWork) {
  if (work.id === null) return
  const stored = inOrder(await readAnswers(work.id))
  if (!work.former.length) work.former = stored
  for (const row of work.form.answer_details) delete row.value_id
  // From the last one on: what is left when this breaks off still stands before what is put back.
  for (const { id } of stored.toReversed()) await deleteStored(path`survey_answers/${id}`)
}

async function putBack(work: QuestionAtWork) {
  const { former } = work
  if (!former.length) return
  const left = await readAnswers(work.id!)
  const missingIn = (rows: StoredAnswer[]) => (answer: StoredAnswer) =>
    !rows.some(({ id }) => sameId(id, answer.id))
  for (const answer of former.filter(missingIn(left))) {
    const { question_type, answer_text } = answer
    const details = answerDetails({ ...blankQuestion(), question_type, ...answersInForm([answer]) })
    const survey_answer = { ...answerBody(work, question_type, answer_text), ...details }
    await $tenant.post('survey_answers', { survey_answer })
  }
  for (const { id } of left.filter(missingIn(former))) await deleteStored(path`survey_answers/${id}`)
  work.former = []
}

async function storeHeading(work: QuestionAtWork) {
  const sent = heading(work)
  if (work.id === null) work.id = (await work.create(sent)).id
  else await changeHeading(work.id, sent)
}

const answerBody = (
  { id, survey }: QuestionAtWork,
  question_type: QuestionType | null,
  answer_text: string | null,
) => ({ question_type, question_id: id, survey_id: survey, answer_text, ...writer() })

async function storeAnswers(work: QuestionAtWork, fresh: 'each' | 'together') {
  const bodyOf = ({ value }: FormRow) => answerBody(work, work.form.question_type, value)
  const details = answerDetails(work.form)
  const rows = work.form.answer_details
  for (const row of rows) {
    const survey_answer = { ...bodyOf(row), ...details }
    if (!isBlank(row.value_id)) await $tenant.put(path`survey_answers/${row.value_id}`, { survey_answer })
    else if (fresh === 'each') {
      const { data } = await $tenant.post<{ data?: { id: Id } }>('survey_answers', { survey_answer })
      // Not every answer names the new row; whoever edits the question later finds it by its text.
      row.value_id = data.data?.id
    }
  }
  if (fresh === 'each') return
  const left = rows.filter((row) => isBlank(row.value_id))
  if (!left.length) return
  const survey_answer = left.map(bodyOf)
  await $tenant.post('survey_answers_multiple', { survey_answer })
}

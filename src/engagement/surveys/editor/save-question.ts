import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { createOnce } from '@/kit/requests/create-once'
import { rowsOrNone } from '@/kit/requests/list-of'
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

/** A question in the editor, and how much of it has been saved. */
export interface EditedQuestion {
  survey: Id
  /** Null until the question is saved. */
  id: Id | null
  form: SurveyQuestionForm
  /** Whether all saved answers are replaced instead of updated, as with ticks from a range. */
  isRewritten: boolean
  /** Answers that a save has deleted and not replaced yet. */
  former: StoredAnswer[]
  /** Whether saving the answers was interrupted, so that some may be saved without their ids being known. */
  mayBeSaved: boolean
  create: ReturnType<typeof questionCreator>
}

export const newQuestion = (survey: Id): EditedQuestion => ({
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

const heading = ({ survey, form: { question, question_type } }: EditedQuestion) => ({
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
    await rowsOrNone<StoredAnswer>(
      $tenant.get('get_survey_answer_edit', {
        params: { entity: session.text('ENTITY_ID'), question_id: question },
      }),
    ),
    { question_id: question },
  )

export const deleteAnswer = (row: FormRow) => deleteStored(path`survey_answers/${row.value_id}`)

/**
 * Saves a question and its answers one after another, so that their ids follow the order in the form. New
 * answers are sent "each" in a request with marks and correct answer, or "together" without them. Retries do
 * not add anything twice. If replacing answers fails, the previous ones are restored.
 */
export async function saveQuestion(work: EditedQuestion, fresh: 'each' | 'together'): Promise<void> {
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

async function takeAnswersAway(work: EditedQuestion) {
  if (work.id === null) return
  const stored = inOrder(await readAnswers(work.id))
  if (!work.former.length) work.former = stored
  for (const row of work.form.answer_details) delete row.value_id
  // Starts with the last answer. If this fails partway, the remaining ones still precede those restored.
  for (const { id } of stored.toReversed()) await deleteStored(path`survey_answers/${id}`)
}

async function putBack(work: EditedQuestion) {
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

async function storeHeading(work: EditedQuestion) {
  const sent = heading(work)
  if (work.id === null) work.id = (await work.create(sent)).id
  else await changeHeading(work.id, sent)
}

const answerBody = (
  { id, survey }: EditedQuestion,
  question_type: QuestionType | null,
  answer_text: string | null,
) => ({ question_type, question_id: id, survey_id: survey, answer_text, ...writer() })

async function storeAnswers(work: EditedQuestion, fresh: 'each' | 'together') {
  const bodyOf = ({ value }: FormRow) => answerBody(work, work.form.question_type, value)
  const details = answerDetails(work.form)
  const rows = work.form.answer_details
  for (const row of rows) {
    const survey_answer = { ...bodyOf(row), ...details }
    if (!isBlank(row.value_id)) await $tenant.put(path`survey_answers/${row.value_id}`, { survey_answer })
    else if (fresh === 'each') {
      const { data } = await $tenant.post<{ data?: { id: Id } }>('survey_answers', { survey_answer })
      // The response does not always contain the id. The answer is then found by its text when it is edited.
      row.value_id = data.data?.id
    }
  }
  if (fresh === 'each') return
  const left = rows.filter((row) => isBlank(row.value_id))
  if (!left.length) return
  const survey_answer = left.map(bodyOf)
  await $tenant.post('survey_answers_multiple', { survey_answer })
}

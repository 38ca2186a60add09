import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { alike, isBlank, type Id } from '@/kit/values/ids'
import { hasNoAnswers, type StoredQuestion } from '../../questions/answering'
import { isRanged, type FormRow } from '../../questions/question'
import { ticksOf } from '../../questions/scale-ticks'
import { deleteStored } from '../delete-stored'
import { adoptStored } from './adopt-stored'
import {
  answerDetails,
  blankQuestion,
  formRow,
  type StoredAnswer,
  type SurveyQuestionForm,
} from './survey-question'

/** A question in its form. */
export interface QuestionAtWork {
  survey: Id
  /** None until it is stored. */
  id: Id | null
  form: SurveyQuestionForm
  /** Its stored answers are ticks from a range. */
  wasRanged: boolean
  /** Answers were being written when something failed: there may be some of which the form knows nothing. */
  unsure: boolean
  create: ReturnType<typeof questionCreator>
}

export const newQuestion = (survey: Id): QuestionAtWork => ({
  survey,
  id: null,
  form: blankQuestion(),
  wasRanged: false,
  unsure: false,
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
      listOf<StoredQuestion>(
        await $tenant.get('survey_questions', {
          params: { survey_id: survey, entity_id: session.text('ENTITY_ID') },
        }),
      ).filter((stored) => hasNoAnswers(stored) && alike(stored, sent, 'question', 'question_type')),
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
  listOf<StoredAnswer>(
    await $tenant.get('get_survey_answer_edit', {
      params: { entity: session.text('ENTITY_ID'), question_id: question },
    }),
  )

export const deleteAnswer = (row: FormRow) => deleteStored(path`survey_answers/${row.value_id}`)

/**
 * Stores a question and its answers, one after the other so that their ids follow the order of the form. New answers go
 * out "each" by itself with marks and correct answer, or "together" without them. What has been stored is noted in the
 * form: another try repeats nothing.
 */
export async function saveQuestion(work: QuestionAtWork, fresh: 'each' | 'together'): Promise<void> {
  const { form } = work
  const ticks = isRanged(form) ? ticksOf(form) : null
  if (work.unsure) adoptStored(form.answer_details, (await readAnswers(work.id!)).map(formRow))
  if (work.wasRanged || ticks) await forgetStored(form.answer_details)
  work.wasRanged = false
  await storeHeading(work)

  if (ticks) {
    form.answer_details = ticks.map((value) => ({ value }))
    work.wasRanged = true
  }
  work.unsure = true
  await storeAnswers(work, ticks ? 'each' : fresh)
  work.unsure = false
}

async function forgetStored(rows: FormRow[]) {
  for (const row of rows) {
    if (isBlank(row.value_id)) continue
    await deleteAnswer(row)
    delete row.value_id
  }
}

async function storeHeading(work: QuestionAtWork) {
  const sent = heading(work)
  if (work.id === null) work.id = (await work.create(sent)).id
  else await changeHeading(work.id, sent)
}

async function storeAnswers(work: QuestionAtWork, fresh: 'each' | 'together') {
  const { question_type } = work.form
  const bodyOf = ({ value }: FormRow) => ({
    question_type,
    question_id: work.id,
    survey_id: work.survey,
    answer_text: value,
    ...writer(),
  })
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

import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { createOnce } from '@/kit/requests/create-once'
import { wasRefused } from '@/kit/requests/lost-answers'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { alike, isBlank, type Id } from '@/kit/values/ids'
import { hasNoAnswers, type StoredQuestion } from '../../questions/answering'
import { isRanged, type FormRow, type QuestionForm } from '../../questions/question'
import { ticksOf } from '../../questions/scale-ticks'
import { deleteStored } from '../../surveys/delete-stored'

/** A question in its form. */
export interface QuestionAtWork {
  /** None until it is stored. */
  id: Id | null
  form: QuestionForm
  /** Whether it was stored before it came into the form. */
  isEdited: boolean
  /** An answer was perhaps stored although nobody said so: its id, which every change of it needs, is not known. */
  unsure: boolean
  create: ReturnType<typeof questionCreator>
}

export const deleteRow = (row: FormRow) => deleteStored(path`feedback_answer/${row.value_id}`)

/** The answers go after their question. Nobody sees them without it, so that those whose ids are not known may stay. */
export async function deleteQuestion(id: Id, rows: readonly FormRow[] = []) {
  await deleteStored(path`feedback_question/${id}`)
  for (const row of rows) if (!isBlank(row.value_id)) await deleteRow(row)
}

const heading = ({ question_type, question }: QuestionForm) => ({ question_type, question })
const creation = () => ({
  created_by: session.text('USER_ID'),
  active: true,
  entity: session.text('ENTITY_ID'),
})

const changeHeading = (id: Id, sent: ReturnType<typeof heading>) =>
  $tenant.put(path`feedback_question/${id}`, {
    feedback_questions: { ...sent, updated_by: session.text('USER_ID') },
  })

export const questionCreator = () =>
  createOnce({
    find: async (sent: ReturnType<typeof heading>) =>
      listOf<StoredQuestion>(
        await $tenant.get('getfeedback_questions_withOptions', {
          params: { entity: session.text('ENTITY_ID') },
        }),
      ).filter((stored) => hasNoAnswers(stored) && alike(stored, sent, 'question', 'question_type')),
    known: () => [],
    async create(sent) {
      const feedback_questions = { ...sent, ...creation() }
      return (await $tenant.post<{ data: { id: Id } }>('feedback_question', { feedback_questions })).data.data
    },
    change: ({ id }, sent) => changeHeading(id, sent),
  })

/**
 * Stores a question, then its rows one after the other. What has been stored is noted in the form, so that another try
 * repeats nothing.
 */
export async function saveQuestion(work: QuestionAtWork): Promise<void> {
  const { form } = work
  const ticks = isRanged(form) ? ticksOf(form) : null
  if (work.unsure) await beginAnew(work)
  await storeHeading(work)
  if (ticks) {
    for (const row of form.answer_details) {
      if (isBlank(row.value_id)) continue
      await deleteRow(row)
      delete row.value_id
    }
    form.answer_details = ticks.map((value) => ({ value }))
  }
  for (const row of form.answer_details) await storeRow(work, row)
}

/** Takes a half-stored question away, to be written as a new one. */
async function beginAnew(work: QuestionAtWork) {
  const { answer_details } = work.form
  await deleteQuestion(work.id!, answer_details)
  for (const row of answer_details) delete row.value_id
  Object.assign(work, { id: null, isEdited: false, unsure: false, create: questionCreator() })
}

async function storeHeading(work: QuestionAtWork) {
  const sent = heading(work.form)
  if (work.id === null) work.id = (await work.create(sent)).id
  else await changeHeading(work.id, sent)
}

async function storeRow(work: QuestionAtWork, row: FormRow) {
  const { id, form, isEdited } = work
  const { question_type, min, max, interval } = form
  const answer_text = row.value
  const scale_flag = isRanged(form) || ''
  const range = { min, max, interval }
  if (!isBlank(row.value_id)) {
    const changed = { question_type, answer_text, updated_by: session.text('USER_ID'), active: true }
    const feedback_answers = { ...changed, scale_flag, ...range }
    return void (await $tenant.put(path`feedback_answer/${row.value_id}`, { feedback_answers }))
  }
  const created = { question_type, question_id: id, answer_text, ...creation() }
  const feedback_answers = { ...created, ...(isEdited ? {} : { scale_flag }), ...range }
  try {
    const { data } = await $tenant.post<{ data: { id: Id } }>('feedback_answer', { feedback_answers })
    row.value_id = data.data.id
  } catch (error) {
    work.unsure = !wasRefused(error)
    throw error
  }
}

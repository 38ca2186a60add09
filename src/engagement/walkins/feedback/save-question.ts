import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { global_push_toast } from '@/kit/messages/toast'
import { createOnce } from '@/kit/requests/create-once'
import { wasRejected } from '@/kit/requests/rejections'
import { listOf } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { sameValues, isBlank, sameId, type Id } from '@/kit/values/ids'
import { hasNoAnswers, type StoredQuestion } from '../../questions/answering'
import { isRanged, type FormRow, type QuestionForm } from '../../questions/question'
import { ticksOf } from '../../questions/scale-ticks'
import { deleteStored } from '../../surveys/delete-stored'

type AnswerContent = ReturnType<typeof contentOf>

/** An answer in the form, with its last saved content. The range in the form may have changed since. */
interface AnswerRow extends FormRow {
  stored?: AnswerContent
}

interface FeedbackForm extends QuestionForm {
  answer_details: AnswerRow[]
}

/** A question in the editor, and how much of it has been saved. */
export interface EditedQuestion {
  /** Null until the question is saved. */
  id: Id | null
  form: FeedbackForm
  /** Whether the question was already saved when it was opened. */
  isEdited: boolean
  /** Whether an answer may have been saved without a response. As its id is unknown, it cannot be changed. */
  mayBeSaved: boolean
  /** The previous answers while ticks from a range replace them. They are restored if that fails. */
  former: AnswerRow[]
  create: ReturnType<typeof questionCreator>
}

const isStored = ({ value_id }: FormRow) => !isBlank(value_id)

/** Whether a failed save has left visitors without some of the answers to choose from. */
export const lacksAnswers = ({ former }: EditedQuestion) => !former.every(isStored)

export const deleteRow = (row: FormRow) => deleteStored(path`feedback_answer/${row.value_id}`)

/** Deletes a question, then its answers. Answers without a known id stay, but no one sees them. */
export async function deleteQuestion(id: Id, rows: readonly FormRow[] = []) {
  await deleteStored(path`feedback_question/${id}`)
  for (const row of rows.filter(isStored)) await deleteRow(row)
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

const readQuestions = async () =>
  listOf<StoredQuestion>(
    await $tenant.get('getfeedback_questions_withOptions', { params: { entity: session.text('ENTITY_ID') } }),
  )

export const questionCreator = () =>
  createOnce({
    find: async (sent: ReturnType<typeof heading>) =>
      (await readQuestions()).filter(
        (stored) => hasNoAnswers(stored) && sameValues(stored, sent, 'question', 'question_type'),
      ),
    known: () => [],
    async create(sent) {
      const feedback_questions = { ...sent, ...creation() }
      return (await $tenant.post<{ data: { id: Id } }>('feedback_question', { feedback_questions })).data.data
    },
    change: ({ id }, sent) => changeHeading(id, sent),
  })

/**
 * Saves a question, then its answers one after another. Retries do not add anything twice. If replacing
 * answers fails, the previous ones are restored.
 */
export async function saveQuestion(work: EditedQuestion): Promise<void> {
  const { form } = work
  const ticks = isRanged(form) ? ticksOf(form) : null
  if (work.mayBeSaved && !work.isEdited) await startOver(work)
  await storeHeading(work)
  try {
    if (ticks || work.former.length) await takeRowsAway(work, ticks)
    const nameless = work.mayBeSaved ? await namelessTexts(work) : []
    for (const row of form.answer_details) {
      if (isStored(row)) await changeRow(work, row)
      else if (!takeOut(nameless, row.value)) await addRow(work, row, contentOf(work, row), work.isEdited)
    }
    work.former = []
    if (nameless.length) warnOfRemaining(nameless)
  } catch (error) {
    await putBack(work).catch((reason: unknown) => logFailure('Former answers', reason))
    throw error
  }
}

/** Deletes a new question that was only partly saved, so that it can be saved again. */
async function startOver(work: EditedQuestion) {
  const { answer_details } = work.form
  await deleteQuestion(work.id!, [...work.former, ...answer_details])
  for (const row of answer_details) delete row.value_id
  Object.assign(work, { id: null, mayBeSaved: false, former: [], create: questionCreator() })
}

async function takeRowsAway(work: EditedQuestion, ticks: string[] | null) {
  const rows = [...work.former, ...work.form.answer_details].filter(isStored)
  if (!work.former.length) work.former = rows
  if (ticks) work.form.answer_details = ticks.map((value) => ({ value }))
  // Starts with the last answer. If this fails partway, the remaining ones still precede those restored.
  for (const row of rows.toReversed()) {
    await deleteRow(row)
    delete row.value_id
  }
}

async function putBack(work: EditedQuestion) {
  if (!work.former.length) return
  for (const row of work.form.answer_details.filter(isStored)) {
    await deleteRow(row)
    delete row.value_id
  }
  const there = await storedTexts(work)
  for (const row of work.former)
    if (!takeOut(there, row.stored!.answer_text)) await addRow(work, row, row.stored!, false)
}

const storedTexts = async ({ id }: EditedQuestion) =>
  (await readQuestions())
    .filter((question) => sameId(question.id, id))
    .flatMap(({ answer_text }) => (answer_text || []).map((text) => text ?? ''))

/** Returns the text of each saved answer whose id is not known. */
async function namelessTexts(work: EditedQuestion) {
  const texts = await storedTexts(work)
  for (const { stored } of work.form.answer_details.filter(isStored)) takeOut(texts, stored!.answer_text)
  return texts
}

function takeOut(texts: string[], text: string): boolean {
  const place = texts.indexOf(text)
  if (place >= 0) texts.splice(place, 1)
  return place >= 0
}

const warnOfRemaining = (texts: string[]) =>
  global_push_toast(
    'warning',
    `Visitors can still choose ${texts.join(', ')}. To change that, delete the question and add it again.`,
  )

async function storeHeading(work: EditedQuestion) {
  const sent = heading(work.form)
  if (work.id === null) work.id = (await work.create(sent)).id
  else await changeHeading(work.id, sent)
}

function contentOf({ form }: Pick<EditedQuestion, 'form'>, { value }: FormRow) {
  const { question_type, min, max, interval } = form
  return { question_type, answer_text: value, scale_flag: isRanged(form) || '', min, max, interval }
}

async function changeRow(work: EditedQuestion, row: AnswerRow) {
  const content = contentOf(work, row)
  const feedback_answers = { ...content, updated_by: session.text('USER_ID'), active: true }
  await $tenant.put(path`feedback_answer/${row.value_id}`, { feedback_answers })
  row.stored = content
}

async function addRow(work: EditedQuestion, row: AnswerRow, content: AnswerContent, isUnflagged: boolean) {
  const { scale_flag, ...rest } = content
  const created = { ...rest, question_id: work.id, ...creation() }
  const feedback_answers = isUnflagged ? created : { ...created, scale_flag }
  try {
    const { data } = await $tenant.post<{ data: { id: Id } }>('feedback_answer', { feedback_answers })
    Object.assign(row, { value_id: data.data.id, stored: content })
  } catch (error) {
    work.mayBeSaved ||= !wasRejected(error)
    throw error
  }
}

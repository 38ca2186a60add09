import { $tenant } from '@/frame/requests/http'
import { rowsOrNone } from '@/kit/requests/list-of'
import { sameId, type Id } from '@/kit/values/ids'
import { isRanged, type QuestionForm } from '../../questions/question'
import type { ResultRow } from '../../questions/results'
import { ticksOf } from '../../questions/scale-ticks'
import type { SurveyQuestionForm } from './survey-question'

/** Whether anyone has answered the question. */
export async function isAnswered(survey: Id, question: Id): Promise<boolean> {
  const params = { survey_id: survey }
  const results = await rowsOrNone<ResultRow>($tenant.get('getsurvey_results_view', { params }))
  return results.some(
    ({ question_id, percentage, text_arr }) =>
      sameId(question_id, question) && (Number(percentage) > 0 || Boolean(text_arr?.length)),
  )
}

/** Returns the type of a question and then its options. Answers are saved as the text of an option. */
export const choicesIn = (form: QuestionForm): string[] => [
  String(form.question_type),
  ...((isRanged(form) ? ticksOf(form) : form.answer_details.map(({ value }) => value)) ?? []),
]

/** Updates the correct answer when the text of that answer changes. */
export function renameCorrect(form: SurveyQuestionForm, before: string, after: string): void {
  if (form.Answer === before) form.Answer = after
  if (form.select === before) form.select = after
  for (const row of form.multiple_answer) if (row.value === before) row.value = after
}

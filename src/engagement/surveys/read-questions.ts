import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { listOf } from '@/kit/requests/list-of'
import { matchingRows, type Id } from '@/kit/values/ids'
import type { StoredQuestion } from '../questions/answering'

/** Loads the questions of a survey, for a signed-in user or for someone with a link. */
export async function readQuestions(
  survey_id: Id,
  reader: object = { entity_id: session.text('ENTITY_ID') },
): Promise<StoredQuestion[]> {
  const answer = await $tenant.get('survey_questions', { params: { survey_id, ...reader } })
  return matchingRows(listOf<StoredQuestion>(answer), { survey_id })
}

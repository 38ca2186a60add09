import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { FinalError } from '@/kit/requests/save-failure'
import { changeShared, sharedEntries } from '@/kit/requests/shared-record'
import { shownDate, utcToday } from '@/kit/values/dates'
import { toIds, type Id } from '@/kit/values/ids'
import { isOn } from '@/kit/values/switches'
import { readQuestions } from '../read-questions'
import { endOf, hasEnded, readSurvey, type Frequency, type Survey } from '../survey'

/** The employees who get a survey, and how they can use it. */
export interface Publication {
  department_ids: Id[]
  users: Id[]
  frequency: Frequency
  /** Whether recipients can see the results. */
  view: boolean
}

export const publicationOf = (survey: Survey): Publication => ({
  department_ids: toIds(survey.department_ids),
  users: toIds(survey.users),
  frequency: survey.frequency ?? 'Once',
  view: isOn(survey.view),
})

/**
 * Returns a function that publishes a survey to employees by email. Employees whom someone else has added in
 * the meantime are kept.
 */
export function publisher(opened: Survey) {
  const merge = sharedEntries(publicationOf(opened), {})
  return async (publication: Publication) => {
    await checkSending(opened)
    return changeShared({
      held: opened,
      look: () => readSurvey(opened.id),
      write: (now) =>
        $tenant.put(
          path`surveys/${opened.id}`,
          {
            survey: {
              publish: true,
              ...merge(publication, publicationOf(now)),
              flag: 'Employee',
              created_by: session.text('USER_ID'),
            },
          },
          { params: { mail_flag: true } },
        ),
    })
  }
}

/** Throws if a survey has ended, because its link would then only say so. */
export function checkEnd(survey: Survey) {
  if (hasEnded(survey, utcToday()))
    throw new FinalError(
      `This survey ended on ${shownDate(endOf(survey))}. Choose a later "To date" under "Edit" first.`,
    )
}

/**
 * Throws if a survey cannot be answered, because it has ended or has no questions. If the questions cannot be
 * loaded, the survey is sent anyway.
 */
export async function checkSending(survey: Survey) {
  checkEnd(survey)
  const questions = await readQuestions(survey.id).catch((error: unknown) =>
    logFailure('Questions of a survey', error),
  )
  if (questions?.length === 0) throw new FinalError('This survey has no questions yet. Add them first.')
}

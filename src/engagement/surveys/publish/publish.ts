import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { FinalError } from '@/kit/requests/save-failure'
import { changeShared, sharedEntries } from '@/kit/requests/shared-record'
import { toIds, type Id } from '@/kit/values/ids'
import { isOn } from '@/kit/values/switches'
import { readQuestions } from '../read-questions'
import { readSurvey, type Frequency, type Survey } from '../survey'

/** To which employees a survey goes, and how. */
export interface Publication {
  department_ids: Id[]
  users: Id[]
  frequency: Frequency
  /** Whether those asked see the results. */
  view: boolean
}

export const publicationOf = (survey: Survey): Publication => ({
  department_ids: toIds(survey.department_ids),
  users: toIds(survey.users),
  frequency: survey.frequency ?? 'Once',
  view: isOn(survey.view),
})

/** Publishes a survey to employees, who get it by mail. Whom somebody else has asked meanwhile stays asked. */
export function publisher(opened: Survey) {
  const merge = sharedEntries(publicationOf(opened), {})
  return async (publication: Publication) => {
    await needQuestions(opened.id)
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

/** Nobody can answer a survey without questions. One whose questions cannot be read goes out all the same. */
export async function needQuestions(survey: Id) {
  const questions = await readQuestions(survey).catch((error: unknown) =>
    logFailure('Questions of a survey', error),
  )
  if (questions?.length === 0) throw new FinalError('This survey has no questions yet. Add them first.')
}

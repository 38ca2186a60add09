import { $tenant } from '@/frame/requests/http'
import { path } from '@/kit/requests/path'
import { isBlank, sameId, type Id } from '@/kit/values/ids'
import { isOn } from '@/kit/values/switches'

export const SURVEY_TYPES = ['General', 'Feedback', 'Assessment'] as const
export type SurveyType = (typeof SURVEY_TYPES)[number]
export const AUDIENCES = ['Employee', 'Customer', 'Vendor'] as const
export type Audience = (typeof AUDIENCES)[number]
export const FREQUENCIES = ['Once', 'Multiple'] as const
export type Frequency = (typeof FREQUENCIES)[number]

/** The server sends yes and no in several types. */
type Flag = boolean | number | string | null

/** The fields of the forms that add and edit a survey. */
export interface SurveyFields {
  name: string
  type: SurveyType | null
  description: string
  from_date: string | null
  to_date: string | null
}

/** The fields that decide whether a survey can be answered. */
export interface SurveyState {
  publish: Flag
  to_date: string | null
  extended_flag: Flag
  extended_date: string | null
  frequency: Frequency | null
  /** How often the current respondent has answered. */
  answer_count: number | string | null
}

export interface Survey extends SurveyFields, SurveyState {
  id: Id
  flag: Audience | null
  department_ids: Id[] | null
  users: Id[] | null
  view: Flag
  created_by: Id | null
}

export const readSurvey = async (id: Id) =>
  (await $tenant.get<{ data: Survey }>(path`surveys/${id}`)).data.data

/** Returns the last day on which a survey can be answered. Without one, it stays open. */
export const endOf = (survey: Pick<SurveyState, 'to_date' | 'extended_flag' | 'extended_date'>) =>
  isOn(survey.extended_flag) ? survey.extended_date : survey.to_date

export function hasEnded(survey: SurveyState, today: string): boolean {
  const end = endOf(survey)
  return !isBlank(end) && today > end
}

/** Whether the respondent has answered and cannot answer again. */
export const isAnswered = ({ frequency, answer_count }: SurveyState) =>
  frequency !== 'Multiple' && Number(answer_count) > 0

export const isAssigned = ({ users }: Pick<Survey, 'users'>, user: Id | null) =>
  user !== null && (users || []).some((id) => sameId(id, user))

/** Whether a user can answer the survey now. Answers are accepted even before its first day. */
export const canAnswer = (survey: Survey, user: Id | null, today: string) =>
  isOn(survey.publish) && isAssigned(survey, user) && !hasEnded(survey, today) && !isAnswered(survey)

/** Returns the page for choosing the customers or vendors who get a survey. */
export const recipientsPath = (survey: Id, audience: Audience, frequency: Frequency) =>
  `/customer/survey/${encodeURIComponent(survey)}/${audience}/${frequency}`

export const blankSurvey = (): SurveyFields => ({
  name: '',
  type: null,
  description: '',
  from_date: null,
  to_date: null,
})

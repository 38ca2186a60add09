/*
 * Builds the two survey reports, one with a row per person and one with a row per survey. Both
 * start from the same loaded groups of people, which are already limited to the chosen period, so
 * their numbers agree.
 */
import type { Column } from '@/kit/lists/record-rows'
import { shownDate } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'
import { isCompleted, readAssignees, statusOf, type Assignee } from '../landing/assignees'
import type { Survey } from '../survey'

export interface Period {
  from: string | null
  to: string | null
}

export interface AskedBySurvey {
  survey: Pick<Survey, 'id' | 'name'>
  people: Assignee[]
}

/**
 * Both ends of the period count. A person without a date passes only if the period is open at both
 * ends: an empty day sorts before any `from`, and `to` needs the explicit check because '' <= to
 * would hold.
 */
const isWithin = ({ assigned_date }: Assignee, { from, to }: Period) => {
  const day = (assigned_date ?? '').slice(0, 10)
  return (!from || day >= from) && (!to || (day !== '' && day <= to))
}

/** Loads who was asked in a period, grouped by survey. */
export const readAsked = (surveys: readonly Survey[], period: Period): Promise<AskedBySurvey[]> =>
  Promise.all(
    surveys.map(async (survey) => {
      // One survey whose people cannot be loaded fails the whole report, so no report appears with
      // people silently absent.
      const people = await readAssignees(survey)
      return { survey, people: people.filter((person) => isWithin(person, period)) }
    }),
  )

/** Returns a row for each person. */
export const detailRows = (asked: readonly AskedBySurvey[]) =>
  asked.flatMap(({ survey, people }) =>
    people.map((person) => ({
      id: `${survey.id}/${person.id}` as Id,
      survey: survey.name,
      name: person.name,
      email: person.email,
      type: person.type,
      assigned_date: person.assigned_date,
      status: statusOf(person),
    })),
  )

/** Returns a row for each survey. */
export const summaryRows = (asked: readonly AskedBySurvey[]) =>
  asked.map(({ survey, people }) => {
    const completed = people.filter(isCompleted).length
    // A survey without people gets 0 instead of NaN. 1 of 3 gives 33.
    const share = people.length ? Math.round((completed / people.length) * 100) : 0
    return { id: survey.id, survey: survey.name, assigned: people.length, completed, share }
  })

export const detailColumns: Column<ReturnType<typeof detailRows>[number]>[] = [
  { text: 'Survey', value: 'survey', lead: false },
  { text: 'Name', value: 'name', lead: true },
  { text: 'Email', value: 'email' },
  { text: 'Type', value: 'type' },
  { text: 'Assigned Date', value: 'assigned_date', format: shownDate },
  { text: 'Status', value: 'status', chip: true },
]

export const summaryColumns: Column<ReturnType<typeof summaryRows>[number]>[] = [
  { text: 'Survey', value: 'survey' },
  { text: 'Assigned', value: 'assigned', align: 'end' },
  { text: 'Completed', value: 'completed', align: 'end' },
  { text: 'Completed %', value: 'share', align: 'end' },
]

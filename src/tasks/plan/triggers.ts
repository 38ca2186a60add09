import { session } from '@/frame/session/session'
import { isDated } from './plan'
import { slotsOf } from './slots'
import { escalationsOf, type Base, type EscalationRule } from '@/late-work/escalation/escalation-rows'
import type { Id } from '@/kit/values/ids'
import type { Assignment } from './work'

/** The times of an existing occurrence, from which its escalations count. */
export interface OccurrenceTimes {
  start_date: string
  start_time: string
  end_time: string | null
}

/**
 * Returns the escalations of late work, one row for each person and level. They count from the given
 * occurrence, or from the plan's time on the given day.
 */
export function triggerRows(
  { work, plan, people }: Assignment,
  rule: EscalationRule,
  line: ReadonlyMap<string, Id | null>,
  start: { day: string } | { occurrence: OccurrenceTimes },
) {
  const { frequency = null } = plan
  const severalTimes = frequency === 'Daily' && plan.occurance !== 'Once'
  const slots = slotsOf(plan)
  const base =
    'occurrence' in start
      ? start.occurrence
      : { ...(slots.find(({ start_date }) => start_date === start.day) ?? slots[0]), start_date: start.day }
  const time = severalTimes ? base.start_time : (base.end_time ?? base.start_time)
  const moment: Base = { date: base.start_date, time: time ?? '' }
  const ends = 'occurrence' in start || !severalTimes

  return people.flatMap((person) =>
    escalationsOf(person, rule, line, moment).map((escalation) => ({
      sub_domain: `cmp_${session.text('domain')}`,
      user_id: person,
      reporting_id: escalation.reporting_id,
      start_time: base.start_time,
      end_time: ends ? moment.time : undefined,
      task_id: work.task,
      subtask_id: work.subtask,
      created_by: session.text('USER_ID'),
      frequency,
      occurance: frequency === 'Daily' ? plan.occurance : undefined,
      start_date: moment.date,
      end_date: 'day' in start && isDated(frequency) ? moment.date : undefined,
      checklist_id: work.checklist,
      esclation_date: escalation.esclation_date,
      esclation_time: escalation.esclation_time,
    })),
  )
}

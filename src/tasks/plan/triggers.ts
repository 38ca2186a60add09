import { session } from '@/frame/session/session'
import { isDated, type StoredPlan } from './plan'
import { slotsOf } from './slots'
import type { Due } from './succession/steps'
import { escalationsOf, type Base, type EscalationRule } from '@/late-work/escalation/escalation-rows'
import type { Id } from '@/kit/values/ids'
import { fullTime } from '@/kit/values/time-of-day'
import type { BegunWork } from './work'

/** The times of an existing occurrence, from which its escalations count. */
export interface OccurrenceTimes {
  start_date: string
  start_time: string
  end_time: string | null
}

/**
 * Returns the escalations of late work, one row for each level. They count from the given occurrence, or from
 * the time at which the work begins.
 */
export function triggerRows(
  { work, plan, person, due }: BegunWork,
  rule: EscalationRule,
  line: ReadonlyMap<string, Id | null>,
  occurrence?: OccurrenceTimes,
) {
  const { frequency = null } = plan
  const severalTimes = frequency === 'Daily' && plan.occurance !== 'Once'
  const base = occurrence ?? { ...slotOf(due, plan), start_date: due.start_date }
  const time = severalTimes ? base.start_time : (base.end_time ?? base.start_time)
  const moment: Base = { date: base.start_date, time: time ?? '' }

  return escalationsOf(person, rule, line, moment).map((escalation) => ({
    sub_domain: `cmp_${session.text('domain')}`,
    user_id: person,
    reporting_id: escalation.reporting_id,
    start_time: base.start_time,
    end_time: occurrence || !severalTimes ? moment.time : undefined,
    task_id: work.task,
    subtask_id: work.subtask,
    created_by: session.text('USER_ID'),
    frequency,
    occurance: frequency === 'Daily' ? plan.occurance : undefined,
    start_date: moment.date,
    end_date: !occurrence && isDated(frequency) ? moment.date : undefined,
    checklist_id: work.checklist,
    esclation_date: escalation.esclation_date,
    esclation_time: escalation.esclation_time,
  }))
}

/** Returns the times of the plan at which work is due, in the format of the plan. */
const slotOf = (due: Due, plan: Partial<StoredPlan>) =>
  slotsOf(plan).find(
    ({ start_date, start_time }) =>
      (!start_date || start_date === due.actual_start_date) && fullTime(start_time) === due.start_time,
  ) ?? due

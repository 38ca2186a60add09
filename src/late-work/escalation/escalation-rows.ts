import { dayjs, STORED_DATE } from '@/kit/values/dates'
import { isBlank, sameId, toIds, type Id } from '@/kit/values/ids'
import { addTimes, secsToTime } from '@/kit/values/time-of-day'

export interface EscalationLevel {
  /** "Minutes", "Hours" or "Day". */
  mins_hrs: string | null
  trigger_mins: number | string | null
}

/** How a scenario escalates: its levels in order, and the people it does not apply to. */
export interface EscalationRule {
  levels: readonly EscalationLevel[]
  exempt: readonly Id[] | null
}

/** Who is notified, and when. */
export interface Escalation {
  reporting_id: Id
  esclation_date: string
  esclation_time: string
}

export interface ReportingPerson {
  id: Id
  reporting_to_id: Id | null
}

/** The date and time from which every level counts. */
export interface Base {
  date: string
  time: string
}

/** Returns the superior of each person, by id. */
export const reportingLine = (people: readonly ReportingPerson[]) =>
  new Map(people.map(({ id, reporting_to_id }) => [String(id), reporting_to_id]))

/**
 * Returns the escalations of a person's work, one step up the reporting line for each level. They stop at the
 * end of the line, or if it leads back to the person.
 */
export function escalationsOf(
  person: Id,
  { levels, exempt }: EscalationRule,
  line: ReadonlyMap<string, Id | null>,
  base: Base,
): Escalation[] {
  if (toIds(exempt).some((id) => sameId(id, person))) return []
  const escalations: Escalation[] = []
  let reached: Id | null = person
  for (const level of levels) {
    reached = line.get(String(reached)) ?? null
    if (isBlank(reached) || sameId(reached, 0) || sameId(reached, person)) break
    escalations.push({ reporting_id: reached, ...momentOf(level, base) })
  }
  return escalations
}

const SECONDS: Record<string, number> = { Minutes: 60, Hours: 3600 }

function momentOf({ mins_hrs, trigger_mins }: EscalationLevel, { date, time }: Base) {
  const amount = Number(trigger_mins) || 0
  const unit = SECONDS[mins_hrs ?? '']
  const later = (days: number) => dayjs(date).add(days, 'day').format(STORED_DATE)
  if (unit && !isBlank(trigger_mins)) {
    const sum = addTimes(time, secsToTime(amount * unit))
    return { esclation_date: later(sum.days), esclation_time: sum.time }
  }
  return { esclation_date: later(mins_hrs === 'Day' ? Math.round(amount) : 0), esclation_time: time }
}

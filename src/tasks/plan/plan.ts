/** When a task or subtask is due, as saved in its record. */
export interface StoredPlan {
  frequency: PlanKind | null
  /** Whether a daily task is due once or several times a day. */
  occurance: DailyChoice | null
  start_time: string[] | null
  end_time: string[] | null
  start_date: string[] | null
  end_date: string[] | null
  /** 1 is Sunday, 7 is Saturday. */
  day_of_the_week: number[] | null
  day_of_the_month: number[] | null
}

export const PLAN_FIELDS = [
  'frequency',
  'occurance',
  'start_time',
  'end_time',
  'start_date',
  'end_date',
  'day_of_the_week',
  'day_of_the_month',
] as const satisfies (keyof StoredPlan)[]

export const PLAN_KINDS = [
  'Daily',
  'Weekly',
  'Monthly',
  'Quarterly',
  'Half Yearly',
  'Custom Date',
  'Annual',
] as const
export type PlanKind = (typeof PLAN_KINDS)[number]

export type DailyChoice = 'Once' | 'Multiple'

/** Frequencies that are due on a list of dates, each with its own times. */
const DATED_KINDS = ['Quarterly', 'Half Yearly', 'Custom Date', 'Annual'] as const
export type DatedKind = (typeof DATED_KINDS)[number]

export const isDated = (kind: PlanKind | null): kind is DatedKind =>
  (DATED_KINDS as readonly unknown[]).includes(kind)

const WEEKDAYS = ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday']
export const weekdays = WEEKDAYS.map((name, index) => ({ id: index + 1, name }))

function ordinalEnding(day: number): string {
  if (day >= 11 && day <= 13) return 'th'
  return ['th', 'st', 'nd', 'rd'][day % 10] ?? 'th'
}
export const monthDays = Array.from({ length: 31 }, (_, index) => index + 1).map((day) => ({
  id: day,
  name: `${day}${ordinalEnding(day)}`,
}))

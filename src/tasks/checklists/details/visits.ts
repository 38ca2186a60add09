import { isBlank, type Id } from '@/kit/values/ids'

const numbered = (label: string, count: number) =>
  Array.from({ length: count }, (_, index) => ({ visit: index + 1, label: `${label} ${index + 1}` }))

const DAYS_270 = 5

/** How often lifts are visited, and the visits at which a task can be due. */
export const rounds = [
  { frequency: 1, heading: 'Monthly', visits: numbered('Monthly Visit', 12) },
  { frequency: 2, heading: 'Alternate Month', visits: numbered('Alternate Visit', 6) },
  { frequency: 3, heading: 'Quarterly', visits: numbered('Quarterly Visit', 4) },
  { frequency: 4, heading: 'Half Yearly', visits: numbered('Half Yearly Visit', 2) },
  {
    frequency: DAYS_270,
    heading: '270 Days',
    visits: [
      { visit: 1, label: 'All' },
      { visit: 2, label: 'Alternate' },
    ],
  },
]

/** The chosen visits, by the frequency of their round. */
export type Ticks = Record<number, number[]>

export interface StoredVisits {
  frequency: Id
  /** Contains null if none of the visits every 270 days was chosen. */
  visit_no: (Id | null)[] | null
}

export const ticksOf = (stored: readonly StoredVisits[]): Ticks =>
  Object.fromEntries(
    rounds.map(({ frequency }) => {
      const numbers = stored.find((one) => Number(one.frequency) === frequency)?.visit_no ?? []
      const visits = numbers.filter((number) => !isBlank(number)).map(Number)
      return [frequency, frequency === DAYS_270 ? visits.slice(0, 1) : visits]
    }),
  )

/** Ticks or unticks a visit. Only one of the visits every 270 days can be ticked. */
export function toggled(ticks: Ticks, frequency: number, visit: number): Ticks {
  const before = ticks[frequency] ?? []
  const isTicked = before.includes(visit)
  const others = frequency === DAYS_270 ? [] : before.filter((one) => one !== visit)
  return { ...ticks, [frequency]: isTicked ? others : [...others, visit] }
}

export const hasTicks = (ticks: Ticks) => Object.values(ticks).some((visits) => visits.length > 0)

/** Returns a row for each chosen visit. The 270-day round always has one, if need be without a number. */
export const visitRows = (ticks: Ticks, owner: object) =>
  rounds.flatMap(({ frequency, visits }) => {
    const chosen = visits.map(({ visit }) => visit).filter((visit) => ticks[frequency]?.includes(visit))
    const numbers = frequency === DAYS_270 && chosen.length === 0 ? [null] : chosen
    return numbers.map((visit_no) => ({ ...owner, visit_no, frequency }))
  })

import { fingerprint } from '@/kit/forms/unsaved'
import { sameId, type Id } from '@/kit/values/ids'
import { copyOf } from '@/kit/values/copy-of'
import { numberOf } from '../figures'
import type { LiftEntry, Period, RenewalType } from '../lift-entry'
import { blankPeriod, chained, isFree, lengthUpTo, spanOf, withHikes, type FirstHike } from '../periods'

/** A period while it is typed into; fields choose its renewal type by the id. */
export interface DraftPeriod extends Period {
  renewal_type: Id | null
  /** The start for which a length has been proposed; whoever types another one is left alone. */
  proposed_from?: string | null
}

export type DraftLift = Omit<LiftEntry, 'amc_dataset'> & { amc_dataset: DraftPeriod[] }

export const draftPeriod = (period: Period): DraftPeriod => ({
  ...period,
  renewal_type: period.renewal_type_id?.id ?? null,
})

/** A lift without any period, such as after a save that broke off, has a blank one to type into. */
export const draftLifts = (lifts: readonly LiftEntry[], startsOn?: string | null): DraftLift[] =>
  lifts.map((lift) => ({
    ...lift,
    amc_dataset: (lift.amc_dataset.length ? lift.amc_dataset : [blankPeriod(startsOn)]).map(draftPeriod),
  }))

/** What has been typed into periods, without all that follows from it. */
export const entriesOf = (periods: readonly DraftPeriod[]): string =>
  fingerprint(
    periods.map((period) => [
      period.renewal_type,
      period.amc_start_date,
      ...[period.no_of_years, period.no_of_months, period.no_of_days, period.basic_value].map(numberOf),
    ]),
  )

/** Fills in a length up to a given day, once a start is chosen and nothing else. */
function proposeLength(period: DraftPeriod | undefined, endsOn: string): boolean {
  const { amc_start_date: start, no_of_years, no_of_months, no_of_days } = period ?? {}
  if (!period || !start || start > endsOn || period.proposed_from === start) return false
  period.proposed_from = start
  if ([no_of_years, no_of_months, no_of_days].some(numberOf)) return false
  Object.assign(period, lengthUpTo(start, endsOn))
  return true
}

/** Has everything follow in place that comes from the entries, from one period on. */
export function followEntries(
  periods: DraftPeriod[],
  types: readonly RenewalType[],
  from = 0,
  endsOn?: string | null,
) {
  for (const period of periods) {
    const { renewal_type: id, renewal_type_id: held } = period
    if (!sameId(id, held?.id)) period.renewal_type_id = types.find((type) => sameId(type.id, id)) ?? null
    if (isFree(period)) period.basic_value = 0
  }
  const reckon = () =>
    chained(periods, from).forEach((reckoned, place) => Object.assign(periods[place]!, reckoned))
  reckon()
  if (endsOn && proposeLength(periods.at(-1), endsOn)) reckon()
}

interface Following {
  renewalTypes: readonly RenewalType[]
  firstHike: FirstHike
  endsOn?: string | null
}

/** The same for the periods of a lift, with their hikes and its span. */
export function followInLift(lift: DraftLift, { renewalTypes, firstHike, endsOn }: Following, from = 0) {
  followEntries(lift.amc_dataset, renewalTypes, from, endsOn)
  withHikes(lift, lift.amc_dataset, firstHike).forEach(
    ({ hike }, place) => (lift.amc_dataset[place]!.hike = hike),
  )
  Object.assign(lift, spanOf(lift.amc_dataset))
}

/** The lifts with the periods of their drafts; those that nobody has changed are the same as before. */
export const withDrafts = (
  lifts: readonly LiftEntry[],
  drafts: readonly DraftLift[],
  changed: ReadonlySet<DraftLift>,
): LiftEntry[] =>
  lifts.map((lift, place) => {
    if (!changed.has(drafts[place]!)) return lift
    const amc_dataset = drafts[place]!.amc_dataset.map(({ renewal_type: _, proposed_from: __, ...period }) =>
      copyOf(period),
    )
    return { ...lift, amc_dataset, ...spanOf(amc_dataset) }
  })

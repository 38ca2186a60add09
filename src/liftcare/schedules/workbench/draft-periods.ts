import { fingerprint } from '@/kit/forms/unsaved'
import { sameId, type Id } from '@/kit/values/ids'
import { copyOf } from '@/kit/values/copy-of'
import { numberOf } from '../figures'
import type { LiftEntry, Period, RenewalType } from '../lift-entry'
import { blankPeriod, chained, isFree, lengthUpTo, spanOf, withHikes, type FirstHike } from '../periods'

/** A period that is being edited. `renewal_type` is the id chosen in its field. */
export interface DraftPeriod extends Period {
  renewal_type: Id | null
  /** The first day for which a length was last suggested. It is only suggested again for another day. */
  proposed_from?: string | null
}

export type DraftLift = Omit<LiftEntry, 'amc_dataset'> & { amc_dataset: DraftPeriod[] }

export const draftPeriod = (period: Period): DraftPeriod => ({
  ...period,
  renewal_type: period.renewal_type_id?.id ?? null,
})

/** Prepares lifts for editing. A lift without periods, as after an interrupted save, gets a blank one. */
export const draftLifts = (lifts: readonly LiftEntry[], startsOn?: string | null): DraftLift[] =>
  lifts.map((lift) => ({
    ...lift,
    amc_dataset: lift.amc_dataset.length
      ? lift.amc_dataset.map((period) => ({ ...draftPeriod(period), proposed_from: period.amc_start_date }))
      : [draftPeriod(blankPeriod(startsOn))],
  }))

const priceAt = ({ amc_dataset }: DraftLift, place: number) => numberOf(amc_dataset[place]?.basic_value)

/** Whether some lift has a price in the period at `place`. */
export const isPriced = (lifts: readonly DraftLift[], place: number) =>
  lifts.some((lift) => priceAt(lift, place) > 0)

/** Returns the first lift's periods, to be edited for all lifts. Prices that differ between lifts become 0. */
export const commonPeriods = (lifts: readonly DraftLift[]): DraftPeriod[] =>
  (lifts[0]?.amc_dataset ?? []).map((period, place) => {
    const prices = new Set(lifts.map((lift) => priceAt(lift, place)).filter((price) => price > 0))
    return draftPeriod({ ...period, hike: 0, ...(prices.size > 1 && { basic_value: 0, per_month: 0 }) })
  })

/** Returns the common periods for a lift. Unless they are free, a price of 0 keeps that of the lift. */
export const periodsFor = (lift: DraftLift, common: readonly DraftPeriod[]): DraftPeriod[] =>
  common.map((period, place) =>
    numberOf(period.basic_value) || isFree(period)
      ? period
      : { ...period, basic_value: lift.amc_dataset[place]?.basic_value || 0 },
  )

/** Returns the user's entries in the periods as a single string, without calculated values. */
export const entriesOf = (periods: readonly DraftPeriod[]): string =>
  fingerprint(
    periods.map((period) => [
      period.renewal_type,
      period.amc_start_date,
      ...[period.no_of_years, period.no_of_months, period.no_of_days, period.basic_value].map(numberOf),
    ]),
  )

const lengthOf = (period: Pick<Period, 'no_of_years' | 'no_of_months' | 'no_of_days'>) =>
  [period.no_of_years, period.no_of_months, period.no_of_days].map(numberOf).join()

/** Fills in the length up to `endsOn`, unless the user has entered another one. Returns whether it did. */
function proposeLength(period: DraftPeriod | undefined, endsOn: string): boolean {
  const { amc_start_date: start, proposed_from: before } = period ?? {}
  if (!period || !start || start > endsOn || before === start) return false
  const length = lengthOf(period)
  const isSuggested = before && length === lengthOf(lengthUpTo(before, endsOn))
  period.proposed_from = start
  if (length !== '0,0,0' && !isSuggested) return false
  Object.assign(period, lengthUpTo(start, endsOn))
  return true
}

/** Updates, in place, everything that is calculated from the entries, starting with the period at `from`. */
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
  const recalculate = () =>
    chained(periods, from).forEach((calculated, place) => Object.assign(periods[place]!, calculated))
  recalculate()
  if (endsOn && proposeLength(periods.at(-1), endsOn)) recalculate()
}

interface Following {
  renewalTypes: readonly RenewalType[]
  firstHike: FirstHike
  endsOn?: string | null
}

/** Updates the periods of a lift in place, including their hikes and the first and last day of the lift. */
export function followInLift(lift: DraftLift, { renewalTypes, firstHike, endsOn }: Following, from = 0) {
  followEntries(lift.amc_dataset, renewalTypes, from, endsOn)
  withHikes(lift, lift.amc_dataset, firstHike).forEach(
    ({ hike }, place) => (lift.amc_dataset[place]!.hike = hike),
  )
  Object.assign(lift, spanOf(lift.amc_dataset))
}

/** Returns the lifts with their edited periods. Lifts that were not edited are returned unchanged. */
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

/*
 * Builds the columns of a grid whose rows are draft periods, grouped by lift. Columns with `spans`
 * hold values of the lift, the others values of a single period, so the callbacks take the period
 * first and its lift second. Columns with an `entry` take input, while those with `shows` only
 * format what the drafts already hold. Nothing is calculated here.
 */
import type { GridColumn } from '@/kit/grids/grid-columns'
import { figureIfAny } from '@/kit/values/amounts'
import { shownDate } from '@/kit/values/dates'
import type { DraftLift, DraftPeriod } from './draft-periods'
import type { RenewalType } from '../lift-entry'
import { isFree } from '../periods'
import { orDash, shownAmount, shownPercent, withDecimals } from '../shown'

type Column = GridColumn<DraftLift, DraftPeriod>

interface Options {
  renewalTypes: readonly RenewalType[]
  /**
   * Only whether this is set matters here, not which day it is. A date locks "AMC Start Date" in
   * every period, while null leaves the first period of each lift open.
   */
  startsOn?: string | null
  previousPrice?: boolean
}

/** The width of a date that cannot be edited. */
const DAY_WIDTH = 96

/**
 * Years pass 2 decimals, so 1.5 years can be entered, while months and days keep the default of 0
 * and stay whole.
 */
const length = (
  value: 'no_of_years' | 'no_of_months' | 'no_of_days',
  text: string,
  decimals = 0,
): Column => ({ value, text, entry: 'number', limits: { decimals }, width: 64 })
/**
 * `value` is just the key of the column, and `dayOf` picks the date. "Start Date" can therefore
 * repeat `amc_start_date`, which already has a column for entry.
 */
const day = (value: string, text: string, dayOf: (period: DraftPeriod) => string | null): Column => ({
  value,
  text,
  width: DAY_WIDTH,
  shows: (period) => orDash(shownDate(dayOf(period))),
})

/** Returns the columns for editing the periods of many lifts. */
export const periodColumns = ({ renewalTypes, startsOn, previousPrice }: Options): Column[] => [
  { value: 'lift_code', text: 'Lift Code', spans: true, names: true },
  {
    value: 'sales_tcv',
    text: 'Sales TCV',
    spans: true,
    align: 'end',
    shows: (_, lift) => figureIfAny(lift.sales_tcv),
  },
  ...(previousPrice
    ? [
        {
          value: 'previous_contract_per_month',
          text: 'Per Month (previous contract)',
          spans: true,
          align: 'end' as const,
          shows: (_: DraftPeriod, lift: DraftLift) => withDecimals(lift.previous_contract_per_month),
        },
      ]
    : []),
  {
    value: 'renewal_type',
    text: 'Renewal Type',
    entry: 'pick',
    items: renewalTypes,
    itemTitle: 'renewaltype',
    empty: 'Add it under "Renewal types"',
    width: 136,
  },
  length('no_of_years', 'No of Years', 2),
  length('no_of_months', 'No of Months'),
  length('no_of_days', 'No of Days'),
  {
    value: 'amc_start_date',
    text: 'AMC Start Date',
    entry: 'date',
    width: startsOn ? DAY_WIDTH : undefined,
    // Later periods begin where the previous one ends.
    locked: (period, lift) => Boolean(startsOn) || lift.amc_dataset.indexOf(period) > 0,
  },
  day('start', 'Start Date', ({ amc_start_date }) => amc_start_date),
  day('end', 'End Date', ({ end_date }) => end_date),
  { value: 'basic_value', text: 'Basic Value', entry: 'number', width: 100, locked: isFree },
  { value: 'per_month', text: 'Per Month', align: 'end', shows: ({ per_month }) => shownAmount(per_month) },
  { value: 'hike', text: 'Hike %', align: 'end', shows: ({ hike }) => shownPercent(hike) },
  { value: 'action', text: 'Action', width: 88 },
]

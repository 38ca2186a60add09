import { amountIfAny } from '@/kit/values/amounts'
import { dayBefore, dayjs, STORED_DATE, today } from '@/kit/values/dates'
import { sameValues, sameId, type Id } from '@/kit/values/ids'
import type { Column } from '@/kit/lists/record-rows'

/** The price of an item at one branch, for a period. */
export interface Price {
  /** Missing for a new price, or if the server does not send it. */
  id?: number
  branch_id: Id | null
  purchase_price: string
  selling_price: string
  discount_rate: string
  discount_per: string
  effective_from: string | null
  effective_to: string | null
}

export const blankPrice = (): Price => ({
  branch_id: null,
  purchase_price: '',
  selling_price: '',
  discount_rate: '',
  discount_per: '',
  effective_from: today(),
  effective_to: null,
})

/** Returns a saved price as form values. */
const formPrice = (row: Price): Price => ({
  id: row.id,
  branch_id: row.branch_id,
  purchase_price: String(row.purchase_price ?? ''),
  selling_price: String(row.selling_price ?? ''),
  discount_rate: String(row.discount_rate ?? ''),
  discount_per: String(row.discount_per ?? ''),
  effective_from: row.effective_from,
  effective_to: row.effective_to,
})

/**
 * Returns the prices of one branch. The server may leave out their ids. In that case, the price that matches
 * the listed one gets its id, unless several match.
 */
export function periodsOf(rows: readonly Price[], listed: Price): Price[] {
  const periods = rows.map((row) => formPrice({ ...row, branch_id: listed.branch_id }))
  const costs = ['purchase_price', 'selling_price', 'discount_rate', 'discount_per'] as const
  const [shown, another] = periods.filter((price) => sameValues(price, formPrice(listed), ...costs))
  if (shown && !another) shown.id ??= listed.id
  return periods
}

/** The columns for prices in lists. */
export const PRICE_COLUMNS: Column<object>[] = [
  { text: 'Purchase Price', value: 'purchase_price', align: 'end', format: amountIfAny },
  { text: 'Selling Price', value: 'selling_price', align: 'end', format: amountIfAny },
  { text: 'Discount Rate', value: 'discount_rate', align: 'end', format: amountIfAny },
  { text: 'Discount %', value: 'discount_per', align: 'end' },
]

const amount = (text: string) => (text === '' ? null : Number(text))

/** Returns the price as it is saved. */
export const priceRecord = (price: Price) => ({
  branch_id: price.branch_id,
  purchase_price: amount(price.purchase_price),
  selling_price: amount(price.selling_price),
  discount_rate: amount(price.discount_rate),
  discount_per: amount(price.discount_per),
  effective_from: price.effective_from,
  effective_to: price.effective_to,
})

/**
 * Moves the end of a price along if the start of the next one was corrected, so that no days between them are
 * left without a price. Ends that the user has changed stay.
 */
export function withMovedEnds<Line extends Price>(
  prices: readonly Line[],
  stored: ReadonlyMap<number, Price>,
): Line[] {
  const storedOf = ({ id }: Price) => stored.get(id ?? 0)
  return prices.map((price) => {
    const end = storedOf(price)?.effective_to
    if (!end || price.effective_to !== end) return price
    const next = prices.find((other) => {
      const { effective_from: start, branch_id } = storedOf(other) ?? {}
      return (
        start &&
        dayBefore(start) === end &&
        // An earlier start cuts the price short anyway.
        (other.effective_from ?? '') > start &&
        [branch_id, other.branch_id].every((branch) => sameId(branch, price.branch_id))
      )
    })
    return next ? { ...price, effective_to: dayBefore(next.effective_from!) } : price
  })
}

/**
 * Returns the days from which branches have no price, because a new price has ended a longer one and no other
 * price follows. `ended` are the same prices after `withoutOverlaps`.
 */
export const gapsAfter = (prices: readonly Price[], ended: readonly Price[]) =>
  prices.flatMap(({ branch_id, effective_to: end }, place) => {
    const cut = ended[place]!.effective_to
    if (cut === end) return []
    const ofBranch = ended.filter((other) => sameId(other.branch_id, branch_id))
    const startingAfter = (day: string) =>
      ofBranch.find(({ effective_from }) => effective_from && dayBefore(effective_from) === day)
    const last = startingAfter(cut!)?.effective_to
    if (!last || (end && end <= last) || startingAfter(last)) return []
    return { branch_id, from: dayjs(last).add(1, 'day').format(STORED_DATE) }
  })

/** Ends each price at the latest on the day before the next price of the branch begins. */
export function withoutOverlaps<Line extends Price>(prices: readonly Line[]): Line[] {
  return prices.map((price) => {
    const starts = prices
      .filter((other) => sameId(other.branch_id, price.branch_id))
      .map((other) => other.effective_from ?? '')
      .filter((start) => start > (price.effective_from ?? ''))
    if (!starts.length) return price

    const lastDay = dayBefore(starts.sort()[0]!)
    const ends = price.effective_to
    return ends && ends <= lastDay ? price : { ...price, effective_to: lastDay }
  })
}

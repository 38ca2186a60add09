import { sumOf } from '@/kit/values/money'
import type { Id } from '@/kit/values/ids'
import type { Typed } from '../schedules/lift-entry'
import { numberOf } from '../schedules/figures'

/** A requested item with its price. */
export interface PricedLine {
  id: Id
  item_mstr_id: Id
  item_type: number
  reason_for_requirement_id: Id | null
  quantity: number
  selling_price: Typed
  /** The discount for each piece. `discount_per` does not affect the price. */
  discount_rate: Typed
  discount_per: Typed
  /** 0 if the item is free for the customer. */
  warranty: number
  approval_flag?: boolean | null
  item_name?: string | null
  group_name?: string | null
  reason?: string | null
}

const eachPrice = ({ selling_price, discount_rate }: PricedLine) =>
  numberOf(selling_price) - numberOf(discount_rate)
const linePrice = (line: PricedLine) => eachPrice(line) * line.quantity * line.warranty

/** Returns the prices of a line. They are not rounded until they are added up. */
export const pricesOf = (line: PricedLine) => ({
  price_peritem: eachPrice(line),
  total_price: linePrice(line),
})

/** Returns the total with two decimals, or 0 if there are no lines. */
export const totalOf = (lines: readonly PricedLine[]): string | 0 =>
  lines.length ? sumOf(lines.map(linePrice)).toFixed(2) : 0

/** Returns a line as quotations and contracts save it. */
export const pricedRecord = (line: PricedLine) => ({
  item_mstr_id: line.item_mstr_id,
  item_type: line.item_type,
  reason_for_requirement_id: line.reason_for_requirement_id,
  quantity: line.quantity,
  discount_rate: numberOf(line.discount_rate),
  discount_per: numberOf(line.discount_per),
  ...pricesOf(line),
  warranty: line.warranty,
  active: true,
})

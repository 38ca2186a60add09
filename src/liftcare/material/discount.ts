import { percentOf, sumOf } from '@/kit/values/money'
import type { Typed } from '../schedules/lift-entry'

interface Discounted {
  selling_price: Typed
  discount_rate: Typed
  discount_per: Typed
}

type Discount = 'discount_rate' | 'discount_per'

/** The discount field that was typed last for each price. The other one is calculated from it. */
const typed = new WeakMap<Discounted, Discount>()

/**
 * Returns which discount field counts for a saved price: the amount, unless it is empty or follows exactly
 * from the percentage.
 */
const storedLead = ({ selling_price, discount_rate, discount_per }: Discounted): Discount =>
  !discount_rate || percentOf(selling_price, discount_per) === Number(discount_rate)
    ? 'discount_per'
    : 'discount_rate'

/** Sets a field and recalculates the discount. A new selling price keeps the discount that was typed last. */
export function enterPrice(price: Discounted, field: keyof Discounted, text: Typed) {
  const lead = field === 'selling_price' ? (typed.get(price) ?? storedLead(price)) : field
  typed.set(price, lead)
  price[field] = text
  const { selling_price, discount_rate, discount_per } = price
  if (!Number(selling_price)) return
  if (lead === 'discount_rate')
    price.discount_per =
      discount_rate && String(sumOf([(Number(discount_rate) * 100) / Number(selling_price)]))
  else price.discount_rate = discount_per && String(percentOf(selling_price, discount_per))
}

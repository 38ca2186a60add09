import { percentOf } from '@/kit/values/money'

/** The value of a number field. */
export type Typed = string | number | null

/** A range of achievement and what it pays. The last slab has no upper limit. */
export interface Slab {
  sno: number
  from_slab: number
  to_slab: number | null
  incentive_percentage: Typed
  incentive_amount: Typed
}

const MOST_SLABS = 500

export const numberOf = (typed: Typed): number | null =>
  typed === '' || typed === null ? null : Number(typed)

/** Returns the error message for the limits of the slabs, which is shown below the interval. */
export function boundsFault(min: Typed, max: Typed, interval: Typed): string | undefined {
  const values = [min, max, interval].map(numberOf)
  if (values.some((value) => value !== null && !Number.isInteger(value))) return 'Whole numbers only'
  const [from, to, step] = values as [number, number, number]
  if (step && max && to < from) return 'Max Slabs must not be below Min Slabs'
  if (step < 0) return 'The interval must be above 0'
  return step && (to - from) / step > MOST_SLABS ? `At most ${MOST_SLABS} slabs` : undefined
}

/**
 * Divides a range into slabs of equal width. For example, 10, 50 and 10 result in 10 to 20.99, 21 to 30.99,
 * 31 to 40.99, and 41 without an upper limit. Returns none if a value is missing or invalid.
 */
export function buildSlabs(min: Typed, max: Typed, interval: Typed): Slab[] {
  const [from, to, step] = [min, max, interval].map(numberOf)
  if (!from || !to || !step || boundsFault(min, max, interval)) return []
  const slabs: Slab[] = []
  let edge = from
  do {
    const from_slab = slabs.length ? edge + 1 : from
    edge += step
    slabs.push({
      sno: slabs.length + 1,
      from_slab,
      to_slab: to > edge ? Number(`${edge}.99`) : null,
      incentive_percentage: null,
      incentive_amount: null,
    })
  } while (to > edge)
  return slabs
}

/** Returns the slabs with the amounts of the previous ones, matched by their lower limit. */
export function withAmounts(slabs: readonly Slab[], previous: readonly Slab[]): Slab[] {
  const known = new Map(previous.map((slab) => [slab.from_slab, slab]))
  return slabs.map((slab) => {
    const { incentive_percentage, incentive_amount } = known.get(slab.from_slab) ?? slab
    return { ...slab, incentive_percentage, incentive_amount }
  })
}

/** A slab as it is saved. */
export interface StoredSlab {
  from_slabs: number
  to_slabs: number | null
  incentive_percentage: number | null
  incentive_amount: number | null
}

/** Converts saved slabs for editing. */
export const toSlabs = (stored: readonly StoredSlab[]): Slab[] =>
  stored.map(({ from_slabs, to_slabs, incentive_percentage, incentive_amount }, index) => ({
    sno: index + 1,
    from_slab: Number(from_slabs),
    to_slab: to_slabs === null ? null : Number(to_slabs),
    incentive_percentage,
    incentive_amount,
  }))

/** Returns the percentage of the selected limit. The last slab only has a lower limit. */
export function slabAmount(
  { from_slab, to_slab, incentive_percentage }: Slab,
  on: 'min' | 'max',
): number | null {
  if (numberOf(incentive_percentage) === null) return null
  return percentOf(on === 'max' ? (to_slab ?? from_slab) : from_slab, incentive_percentage)
}

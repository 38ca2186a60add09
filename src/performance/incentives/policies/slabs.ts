import { percentOf } from '@/kit/values/money'

/** What is typed into a field for numbers. */
export type Typed = string | number | null

/** A range of achievement with what it pays; the last one is open above. */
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

/** What is wrong with the bounds, for the field of the interval. */
export function boundsFault(min: Typed, max: Typed, interval: Typed): string | undefined {
  const values = [min, max, interval].map(numberOf)
  if (values.some((value) => value !== null && !Number.isInteger(value))) return 'Whole numbers only'
  const [from, to, step] = values as [number, number, number]
  if (step && max && to < from) return 'Max Slabs must not be below Min Slabs'
  if (step < 0) return 'The interval must be above 0'
  return step && (to - from) / step > MOST_SLABS ? `At most ${MOST_SLABS} slabs` : undefined
}

/**
 * Cuts what lies between two bounds into slabs of one width: 10, 50 and 10 give 10 to 20.99, 21 to 30.99, 31 to 40.99,
 * and 41 without an end. Without all three there are none.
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

/** A slab as it is stored. */
export interface StoredSlab {
  from_slabs: number
  to_slabs: number | null
  incentive_percentage: number | null
  incentive_amount: number | null
}

/** Stored slabs as they are typed. */
export const toSlabs = (stored: readonly StoredSlab[]): Slab[] =>
  stored.map(({ from_slabs, to_slabs, incentive_percentage, incentive_amount }, index) => ({
    sno: index + 1,
    from_slab: Number(from_slabs),
    to_slab: to_slabs === null ? null : Number(to_slabs),
    incentive_percentage,
    incentive_amount,
  }))

/** What a percentage of a slab's edge comes to; the open slab has only its lower edge. */
export function slabAmount(
  { from_slab, to_slab, incentive_percentage }: Slab,
  on: 'min' | 'max',
): number | null {
  if (numberOf(incentive_percentage) === null) return null
  return percentOf(on === 'max' ? (to_slab ?? from_slab) : from_slab, incentive_percentage)
}

import { nullsAsRead } from '@/kit/forms/nulls-as-read'
import { isBlank, toIds, type Id } from '@/kit/values/ids'
import { isOn } from '../escalation/scenario'

/** What finished work earns when it was so many days late. */
export interface Slab {
  id: Id
  percentage: number | null
  from: number | null
  /** Empty for a band without an end. */
  to: number | null
  range: string | null
  slab_flag: boolean | null
  range_flag: boolean | null
  checklist_ids: Id[] | null
  product_flag: string
}

/** One band of days, as it is being typed. */
export interface SlabRow {
  percentage: number | string | null
  from: number | string | null
  to: number | string | null
  /** Missing in a row that has never had a comparison. */
  range?: string | null
}

/** What the rows of one slab share. */
export interface SlabShare {
  slab_flag: boolean
  range_flag: boolean
  checklist_ids: Id[]
}

export const newShare = (): SlabShare => ({ slab_flag: true, range_flag: true, checklist_ids: [] })

/** All for work in time, nothing from the first day on. */
export const firstRows = (): SlabRow[] => [
  { percentage: 100, from: 0, to: 0, range: '' },
  { percentage: 0, from: 1, to: null, range: '' },
]

export const blankRow = (): SlabRow => ({ percentage: null, from: null, to: null })

export const rowOf = ({ percentage, from, to, range }: Slab): SlabRow => ({ percentage, from, to, range })

export const shareOf = ({ slab_flag, range_flag, checklist_ids }: Slab): SlabShare => ({
  slab_flag: isOn(slab_flag),
  range_flag: isOn(range_flag),
  checklist_ids: toIds(checklist_ids),
})

const numberOf = (typed: number | string | null) => (isBlank(typed) ? null : Number(typed))

export const slabFields = (share: SlabShare, { percentage, from, to, range }: SlabRow) => ({
  ...share,
  percentage: numberOf(percentage),
  from: numberOf(from),
  to: numberOf(to),
  range,
})

/** What an edit writes: all that was not touched goes back as it was read. */
export const changedFields = (share: SlabShare, row: SlabRow, stored: Slab) =>
  nullsAsRead(slabFields(share, row), slabFields(shareOf(stored), rowOf(stored)), stored)

import { blanksAsRead } from '@/kit/forms/blanks-as-read'
import { isBlank, toIds, type Id } from '@/kit/values/ids'
import { isOn } from '@/kit/values/switches'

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
  ticket_ids: Id[] | null
  product_flag: string
}

/** What a slab can score: each product has pages of its own. */
export interface SlabKind {
  product: string
  /** One slab in the middle of a sentence. */
  one: string
  path: string
  /** The field that holds what is scored. */
  ids: 'checklist_ids' | 'ticket_ids'
}

export const checklistSlabs: SlabKind = {
  product: 'MIROVANE_CHCK',
  one: 'checklist slab',
  path: '/slab/checklist',
  ids: 'checklist_ids',
}
export const ticketSlabs: SlabKind = {
  product: 'MIROVANE_TKT',
  one: 'ticket slab',
  path: '/slab/ticket',
  ids: 'ticket_ids',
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
  /** The checklists or tickets that are scored. */
  scored: Id[]
}

export const newShare = (): SlabShare => ({ slab_flag: true, range_flag: true, scored: [] })

/** All for work in time, nothing from the first day on. */
export const firstRows = (): SlabRow[] => [
  { percentage: 100, from: 0, to: 0, range: '' },
  { percentage: 0, from: 1, to: null, range: '' },
]

export const blankRow = (): SlabRow => ({ percentage: null, from: null, to: null })

export const rowOf = ({ percentage, from, to, range }: Slab): SlabRow => ({ percentage, from, to, range })

export const shareOf = ({ ids }: SlabKind, slab: Slab): SlabShare => ({
  slab_flag: isOn(slab.slab_flag),
  range_flag: isOn(slab.range_flag),
  scored: toIds(slab[ids]),
})

const numberOf = (typed: number | string | null) => (isBlank(typed) ? null : Number(typed))

export const slabFields = (
  { ids }: SlabKind,
  { scored, ...flags }: SlabShare,
  { percentage, from, to, range }: SlabRow,
) => ({
  ...flags,
  [ids]: scored,
  percentage: numberOf(percentage),
  from: numberOf(from),
  to: numberOf(to),
  range,
})

/** What an edit writes: all that was not touched goes back as it was read. */
export const changedFields = (kind: SlabKind, share: SlabShare, row: SlabRow, stored: Slab) =>
  blanksAsRead(slabFields(kind, share, row), slabFields(kind, shareOf(kind, stored), rowOf(stored)), stored)

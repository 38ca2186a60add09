import { restoreBlanks } from '@/kit/forms/restore-blanks'
import { isBlank, toIds, type Id } from '@/kit/values/ids'
import { isOn } from '@/kit/values/switches'

/** The score of finished work that was late by a certain range of days. */
export interface Slab {
  id: Id
  percentage: number | null
  from: number | null
  /** Null if the range has no end. */
  to: number | null
  range: string | null
  slab_flag: boolean | null
  range_flag: boolean | null
  checklist_ids: Id[] | null
  ticket_ids: Id[] | null
  product_flag: string
}

/** What a slab can score. Each product has its own pages. */
export interface SlabKind {
  product: string
  /** The name of a slab within a sentence. */
  one: string
  path: string
  /** The field with the ids of what is scored. */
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

/** A range of days, as it is being typed. */
export interface SlabRow {
  percentage: number | string | null
  from: number | string | null
  to: number | string | null
  /** Missing if the row has never had a comparison. */
  range?: string | null
}

const isEmptyRow = (row: SlabRow) => [row.from, row.to, row.percentage].every(isBlank)

/** Where a range that covers all late work begins, in days: less than a second after the due time. */
const AT_ONCE = 0.00001

/**
 * Returns a hint if a range does not cover the days that its user would expect: one that begins at 0 never
 * counts, one without an end overrides the others, and part of a day can fall between two ranges.
 */
export function gapHint(rows: readonly SlabRow[], index: number): string {
  const row = rows[index]!
  const from = Number(row.from ?? 0)
  if (!from) {
    const isOnTime = !isBlank(row.to) && !Number(row.to)
    return isEmptyRow(row) || isOnTime ? '' : `0 never counts. Enter ${AT_ONCE}`
  }
  const isOpen = isBlank(row.to)
  const ends = (isOpen ? rows : rows.slice(0, index)).flatMap(({ to }) => (isBlank(to) ? [] : Number(to)))
  const end = (isOpen ? ends.toSorted((a, b) => a - b) : ends).at(-1)
  if (isOpen && from > 0 && end !== undefined && end > from && !isBlank(row.percentage))
    return `Overrides ${from} to ${end} days. Enter ${end}`
  if (!(Number(row.percentage) > 0)) return ''
  if (!end && from === 0.01) return `Enter ${AT_ONCE}. The first 14 minutes score 0 %`
  if (end === undefined || from - end <= 0.011) return ''
  return `Enter ${end || AT_ONCE}. Days in between score 0 %`
}

/** The fields that all rows of a form have in common. */
export interface SlabShare {
  slab_flag: boolean
  range_flag: boolean
  /** Ids of the checklists or tickets that are scored. */
  scored: Id[]
}

export const newShare = (): SlabShare => ({ slab_flag: true, range_flag: true, scored: [] })

/**
 * Returns the rows of a new form: the full score for work done in time, and 0 if it is late by a day or more.
 */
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

/** Returns the fields to save. Those that were not changed are sent as they were loaded. */
export const changedFields = (kind: SlabKind, share: SlabShare, row: SlabRow, stored: Slab) =>
  restoreBlanks(slabFields(kind, share, row), slabFields(kind, shareOf(kind, stored), rowOf(stored)), stored)

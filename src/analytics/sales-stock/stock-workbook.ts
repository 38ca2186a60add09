import type { dayjs } from '@/kit/values/dates'
import { isBlank } from '@/kit/values/ids'

type Figure = number | string | null

interface SheetEntry {
  sub_category: string
  sale_pcs: Figure
  stk_pcs: Figure
  wrk_pcs: Figure
  reorder_pcs: Figure
  stock_rotation: Figure
}

/** A range of weights with the figures of its sub-categories. */
export interface SheetRange {
  range: string
  array: SheetEntry[]
}

const FIELDS = ['sale_pcs', 'stk_pcs', 'wrk_pcs', 'reorder_pcs', 'stock_rotation'] as const
/** Fields in which an empty value means 0. */
const COUNTED = new Set<string>(['sale_pcs', 'stk_pcs', 'wrk_pcs'])

const figure = (field: (typeof FIELDS)[number], entry: SheetEntry) =>
  COUNTED.has(field) && isBlank(entry[field]) ? 0 : entry[field]

/** Returns the cells of the report: a group of columns for each sub-category, and the filters below. */
export function workbookLines(
  ranges: readonly SheetRange[],
  subCategories: readonly string[],
  chosen: Readonly<Record<string, readonly string[]>>,
): unknown[][] {
  const others = FIELDS.slice(1).map(() => null)
  return [
    [
      { text: 'Sno', rows: 2 },
      { text: 'Range', rows: 2 },
      ...subCategories.flatMap((text) => [{ text, columns: FIELDS.length }, ...others]),
    ],
    [null, null, ...subCategories.flatMap(() => FIELDS)],
    ...ranges.map(({ range, array }, index) => [
      index + 1,
      range,
      ...subCategories.flatMap((name) => {
        const entry = array.find(({ sub_category }) => sub_category === name)
        return FIELDS.map((field) => entry && figure(field, entry))
      }),
    ]),
    [],
    ...Object.entries(chosen).map(([name, values]) => [`${name}: ${values.join(', ') || 'null'}`]),
  ]
}

export const workbookName = (now: ReturnType<typeof dayjs>) =>
  `Report_${now.format('DD-MM-YYYY HH:mm:ss').replace(/[^a-z\d]/gi, '_')}`

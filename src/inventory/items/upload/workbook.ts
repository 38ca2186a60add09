import { columnName, type FirstSheet, type NamedSheet, type SheetValue } from '@/kit/values/sheets'
import type { Attribute } from '../attributes'

// The sheets from which items are uploaded: the items, their units, and how these convert.

const ITEM = [
  'Sno',
  'Division',
  'Section',
  'ItemCategory',
  'ItemType',
  'ItemClassification',
  'HSCode',
  'Brand',
  'Color',
  'PackagingUnit',
  'BarCode',
  'ImageLink',
]
const UNITS = ['ItemSno', 'Type', 'Uom']
const CONVERSIONS = ['ItemSno', 'FromUom', 'ToUom', 'Factors']

export const SHEETS = 3

type Named = Pick<Attribute, 'name'>

/** Returns the sheets of the empty template. The first has a column for each attribute. */
export const templateSheets = (attributes: readonly Named[]) => ({
  ItemMaster: { headings: [...ITEM, ...attributes.map(({ name }) => name)] },
  UomDetails: { headings: UNITS },
  UomConversionsDetails: { headings: CONVERSIONS },
})

/** Returns the required headings of each sheet: all except the packaging unit. */
const neededHeadings = (attributes: readonly Named[]) =>
  Object.values(templateSheets(attributes)).map(({ headings }) =>
    headings.filter((heading) => heading !== 'PackagingUnit').map(columnName),
  )

/**
 * Returns a message about missing headings, or "" if there are none. If several sheets lack some, it names
 * the last.
 */
export function missingHeadings(sheets: readonly NamedSheet[], attributes: readonly Named[]): string {
  const faults = neededHeadings(attributes).flatMap((needed, place) => {
    const { name, names } = sheets[place]!
    const missing = needed.filter((heading) => !names.includes(heading))
    return missing.length
      ? `Please fill the Mandatory Fields... ${missing.join(', ')} fields are missing in ${name} Worksheet`
      : []
  })
  return faults.at(-1) ?? ''
}

/**
 * Returns the number of an item without leading zeros, which may only come from the format of its cell. The
 * sheets can have different formats.
 */
export const itemNumber = (cell: SheetValue | undefined) =>
  typeof cell === 'string' ? cell.trim().replace(/^0+(?=\d)/, '') : (cell ?? null)

/** Whether two items have the same number. It would then be unclear which item the units belong to. */
export function hasRepeatedNumber({ rows }: Pick<FirstSheet, 'rows'>): boolean {
  const numbers = rows.map(({ cells }) => String(itemNumber(cells.Sno) ?? ''))
  return new Set(numbers).size < numbers.length
}

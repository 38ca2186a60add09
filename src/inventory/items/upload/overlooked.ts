import { findNamed } from '@/kit/values/named'
import { plainCell } from '@/kit/values/read-cells'
import { columnName, columnsLeftOut, type NamedSheet } from '@/kit/values/sheets'
import { comparable } from '@/kit/values/same-text'
import type { Attribute } from '../attributes'
import { saysNothing, type BatchItem } from './batch-item'
import { byNumber } from './by-number'
import { itemOf } from './resolve-row'
import { templateSheets } from './workbook'

/**
 * Returns a message for each heading that is written differently from the template. Its column is ignored.
 */
function unreadHeadings(sheets: readonly NamedSheet[], attributes: readonly Attribute[]) {
  return Object.values(templateSheets(attributes)).flatMap(({ headings: read }, place) => {
    const { name, headings } = sheets[place]!
    return headings.flatMap((heading) => {
      const meant = read.find((one) => columnName(one) === columnName(heading))
      return !meant || read.includes(heading) || headings.includes(meant)
        ? []
        : `${name}: the column “${heading}” was left out. Its heading has to be “${meant}”.`
    })
  })
}

/** The upload reads these columns, too, although the template does not contain them. */
const PERIOD = ['WarrantyPeriodFrom', 'WarrantyPeriodTo']

/** Returns messages with the headings of columns that the template does not know. */
const otherColumns = (sheets: readonly NamedSheet[], attributes: readonly Attribute[]) =>
  Object.values(templateSheets(attributes)).flatMap(({ headings }, place) => {
    const known = new Set([...headings, ...PERIOD].map(columnName))
    return columnsLeftOut(sheets[place]!, (name) => known.has(name)) || []
  })

const SWITCHES = ['yes', 'no', 'true', 'false']

/**
 * Returns a message for each attribute with values that it cannot have. `items` are the rows of the sheet.
 */
function unknownValues({ rows }: NamedSheet, items: readonly BatchItem[], attributes: readonly Attribute[]) {
  return attributes.flatMap(({ name, field_type, attribute_lookup_dataset }) => {
    const having = (isUnknown: (text: string) => boolean) =>
      items.filter((_, place) => {
        const text = String(plainCell(rows[place]!.cells[name] ?? null) ?? '')
        return !saysNothing(text) && isUnknown(text)
      })
    if (field_type === 'Yes/No')
      return byNumber(
        `"${name}" saved as "No", because it has to be "Yes" or "No"`,
        having((text) => !SWITCHES.includes(comparable(text))),
      )
    if (field_type !== 'List') return []
    return byNumber(
      `"${name}" left empty, because its list does not have the value`,
      having((text) => !findNamed(attribute_lookup_dataset, text)),
    )
  })
}

/** Returns a message if rows of a sheet refer to items that the workbook does not contain. */
function withoutItem(what: string, { rows }: NamedSheet, items: readonly BatchItem[]) {
  const known = new Set(items.map(({ sno }) => sno))
  const others = new Set(rows.map(({ cells }) => itemOf(cells)).filter((sno) => !known.has(sno)))
  return byNumber(
    `${what} left out, because the first sheet has no such item`,
    [...others].map((sno) => ({ sno: sno || '(empty)' })),
  )
}

const isUnknown = (text: unknown, id: unknown) => Boolean(text) && id === null

/** Returns messages about the parts of a workbook that are ignored without rejecting an item. */
export const overlooked = (
  sheets: readonly NamedSheet[],
  items: readonly (BatchItem & { cells: Record<string, unknown> })[],
  attributes: readonly Attribute[],
): string[] => [
  ...unreadHeadings(sheets, attributes),
  ...otherColumns(sheets, attributes),
  ...unknownValues(sheets[0]!, items, attributes),
  ...byNumber(
    'HSN code left empty, because it is not in "HSN codes"',
    items.filter(({ cells, hs_code_id }) => isUnknown(cells.HSCode, hs_code_id)),
  ),
  ...byNumber(
    'Unit left empty, because it is not in "Units of measure"',
    items.filter(
      ({ uom_details, uom_convertion_details }) =>
        uom_details.some(({ Uom, uom_id }) => isUnknown(Uom, uom_id)) ||
        uom_convertion_details.some(
          ({ FromUom, ToUom, from_uom_id, to_uom_id }) =>
            isUnknown(FromUom, from_uom_id) || isUnknown(ToUom, to_uom_id),
        ),
    ),
  ),
  ...withoutItem('Units', sheets[1]!, items),
  ...withoutItem('Conversions', sheets[2]!, items),
]

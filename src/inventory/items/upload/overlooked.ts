import { columnName, type NamedSheet } from '@/kit/values/sheets'
import type { BatchItem } from './batch-item'
import { byNumber } from './by-number'
import { templateSheets } from './workbook'

type Named = Parameters<typeof templateSheets>[0]

/**
 * Returns a message for each heading that is written differently from the template. Its column is ignored.
 */
function unreadHeadings(sheets: readonly Pick<NamedSheet, 'name' | 'headings'>[], attributes: Named) {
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

const isUnknown = (text: unknown, id: unknown) => Boolean(text) && id === null

/** Returns messages about the parts of a workbook that are ignored without rejecting an item. */
export const overlooked = (
  sheets: readonly Pick<NamedSheet, 'name' | 'headings'>[],
  items: readonly (BatchItem & { cells: Record<string, unknown> })[],
  attributes: Named,
): string[] => [
  ...unreadHeadings(sheets, attributes),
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
]

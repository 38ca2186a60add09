/*
 * Describes as data which fields each correction table shows, how they are edited and where their
 * choices come from. The choices are taken from the loaded master lists, except for sections and
 * categories, which each item brings along. Item columns get a copy button that calls a function
 * of the caller, because other fields may depend on the copied one. Unit and conversion columns
 * have no such dependents and name a built-in way of copying instead.
 */
import { mdiContentCopy } from '@mdi/js'
import type { GridColumn } from '@/kit/grids/grid-columns'
import type { ConversionEntry, UnitEntry } from '../batch-item'
import type { Masters } from '../read-lists'
import { UNIT_KINDS } from '../../units'
import type { CorrectedItem } from './corrected-item'

// Columns of the three tables in which rejected items are corrected.

const needed = 'Required*'

/**
 * Receives the row to copy from and the field, but not the list of rows, which the function has to
 * know itself.
 */
type Copy<Row> = (from: Row, field: keyof Row) => void

/** Adds a copy button to columns that can be edited. Copying also updates what depends on the value. */
const copying =
  <Row extends object>(copy: Copy<Row>) =>
  (column: GridColumn<Row>): GridColumn<Row> =>
    column.entry
      ? {
          ...column,
          copies: [
            {
              icon: mdiContentCopy,
              title: () => `Copy ${column.text}`,
              reach: 'to all below',
              // The cast holds for columns that can be edited, as they are named after a field of
              // the row. A column such as `image`, which is no field of an item, has no `entry`
              // and does not get here.
              copy: (row) => copy(row, column.value as keyof Row),
            },
          ],
        }
      : column

export function itemColumns({ levels, hsCodes }: Masters, copy: Copy<CorrectedItem>) {
  // Item Code and HS Code Description have no `entry`, because they are worked out from the levels
  // and the HS code. Typed values would be overwritten by the next change.
  const columns: GridColumn<CorrectedItem>[] = [
    { value: 'sno', text: 'Sno', names: true, width: 72 },
    {
      value: 'division_id',
      text: 'Division',
      entry: 'pick',
      needed,
      items: levels.division_id,
      placeholder: 'Choose Division',
    },
    {
      value: 'section_id',
      text: 'Section',
      entry: 'pick',
      needed,
      // A function of the row, since two items with different divisions need different sections. A
      // fixed list would offer sections of other divisions.
      items: (item: CorrectedItem) => item.sections,
      placeholder: 'Choose Section',
    },
    {
      value: 'item_category_id',
      text: 'Item Category',
      entry: 'pick',
      needed,
      // Follows the section of the row in the same way. Until the section or its copy changes, all
      // categories are offered.
      items: (item: CorrectedItem) => item.categories,
      placeholder: 'Choose Item Category',
    },
    {
      value: 'item_type_id',
      text: 'Item Type',
      entry: 'pick',
      needed,
      items: levels.item_type_id,
      placeholder: 'Choose Item Type',
    },
    {
      value: 'item_classification_id',
      text: 'Item Classification',
      entry: 'pick',
      needed,
      items: levels.item_classification_id,
      placeholder: 'Item Classification',
    },
    { value: 'only_code', text: 'Item Code' },
    { value: 'hs_code_id', text: 'HS Code', entry: 'pick', needed, items: hsCodes, placeholder: 'HS Code' },
    { value: 'hs_code_desc', text: 'HS Code Description' },
    { value: 'brand', text: 'Brand', entry: 'text' },
    { value: 'color', text: 'Color', entry: 'text' },
    { value: 'packagingunit', text: 'Packaging Unit', entry: 'text' },
    { value: 'itemname', text: 'Item Name', entry: 'text', width: 240 },
    { value: 'barcode', text: 'Bar Code', entry: 'text' },
    { value: 'attributelist', text: 'Action', width: 96 },
    { value: 'imagelink', text: 'ImageLink', entry: 'text' },
    { value: 'image', text: 'image' },
  ]
  // Applied to the whole list, so a new column gets its copy button just by having an `entry`.
  return columns.map(copying(copy))
}

/**
 * Without an `entry`, the number stays fixed, and a unit or conversion cannot be moved to another
 * item.
 */
const ofItem = { value: 'ItemSno', text: 'ItemSno', names: true, width: 96 } as const
const copies = ['down'] as const
/**
 * The name is also the id, so the chosen kind itself ends up in `type_id`.
 */
const kinds = UNIT_KINDS.map((name) => ({ id: name, name }))

/**
 * Both fields are marked as needed because the batch check refuses a unit that lacks either.
 */
export const unitColumns = ({ units }: Masters): GridColumn<UnitEntry>[] => [
  ofItem,
  { value: 'type_id', text: 'Type', entry: 'pick', needed, copies, items: kinds, placeholder: 'Choose Type' },
  { value: 'uom_id', text: 'Uom', entry: 'pick', needed, copies, items: units, placeholder: 'Choose Uom' },
]

/**
 * Both ends of a conversion choose from the same list of units. The factor is typed, and its
 * limits admit negative numbers.
 */
export const conversionColumns = ({ units }: Masters): GridColumn<ConversionEntry>[] => [
  ofItem,
  {
    value: 'from_uom_id',
    text: 'From Uom',
    entry: 'pick',
    needed,
    copies,
    items: units,
    placeholder: 'Choose From Uom',
  },
  {
    value: 'to_uom_id',
    text: 'To Uom',
    entry: 'pick',
    needed,
    copies,
    items: units,
    placeholder: 'Choose To Uom',
  },
  {
    value: 'Factors',
    text: 'Factors',
    entry: 'number',
    limits: { negative: true },
    needed: 'Field is Required*',
    copies,
    placeholder: 'Convertions Factors',
  },
]

import type { Id } from '@/kit/values/ids'
import { findNamed, NameMap } from '@/kit/values/named'
import { plainNumber, plainPercent } from '@/kit/values/numbers'
import { dayOf, plainCell } from '@/kit/values/read-cells'
import type { SheetRow, SheetValue } from '@/kit/values/sheets'
import { comparable } from '@/kit/values/same-text'
import type { Attribute } from '../attributes'
import { itemName } from '../item-name'
import { UNIT_KINDS, type Unit } from '../units'
import {
  joinedCode,
  LEVEL_IDS,
  saysNothing,
  type AttributeEntry,
  type BatchItem,
  type ConversionEntry,
  type LevelId,
  type UnitEntry,
} from './batch-item'
import type { Master, Masters } from './read-lists'
import { itemNumber } from './workbook'

/** Records by name, in the form returned by `comparable`. */
type Named<Row = Master> = ReadonlyMap<string, Row>

export interface UploadLists {
  levels: Record<LevelId, Named>
  hsCodes: Named
  units: Named<Unit>
  /** The attributes that the tenant shows for its items. */
  attributes: readonly Attribute[]
}

type Cells = Record<string, SheetValue>

/** An item from a workbook with the original cells, which are kept if it is rejected. */
export interface UploadItem extends BatchItem {
  cells: Cells
}

const HEADINGS: Record<LevelId, string> = {
  division_id: 'Division',
  section_id: 'Section',
  item_category_id: 'ItemCategory',
  item_type_id: 'ItemType',
  item_classification_id: 'ItemClassification',
}

/** If several records have the same name, the last one is used. */
const byName = <Row extends { name: string | null }>(rows: readonly Row[]): Named<Row> =>
  new NameMap(rows.map((row) => [comparable(row.name), row]))

export const uploadLists = (masters: Masters, attributes: readonly Attribute[]): UploadLists => ({
  levels: Object.fromEntries(LEVEL_IDS.map((level) => [level, byName(masters.levels[level])])) as Record<
    LevelId,
    Named
  >,
  hsCodes: byName(masters.hsCodes),
  units: byName(masters.units),
  attributes,
})

/** Returns the text of a cell with all its spaces, or null if it is empty or its column is missing. */
function wholeText(cells: Cells, heading: string): string | null {
  const value = Object.hasOwn(cells, heading) ? plainCell(cells[heading]!) : null
  return value === null ? null : String(value)
}
/** Returns the text of a cell without stray spaces, or null if nothing is left. */
const textOf = (cells: Cells, heading: string) => wholeText(cells, heading)?.trim() || null

const named = <Row>(records: Named<Row>, text: string | null) =>
  text === null ? undefined : records.get(comparable(text))

/** Excel has its own yes and no: TRUE and FALSE. */
const isYes = (text: string | null) => ['yes', 'true'].includes(comparable(text))

function attributeText({ field_type }: Attribute, text: string | null) {
  if (saysNothing(text) || field_type === 'List') return null
  if (field_type === 'Text') return text
  if (field_type === 'Integer') return plainNumber(plainPercent(text!))
  return isYes(text) ? 'Yes' : 'No'
}

function attributeEntry(attribute: Attribute, cells: Cells, item_sno: string): AttributeEntry {
  const { id, name, field_type, attribute_lookup_dataset } = attribute
  const text = textOf(cells, name)
  const entries = field_type === 'List' ? attribute_lookup_dataset : []
  const hasWarranty = name === 'Warranty Enabled' && isYes(text)
  return {
    item_sno,
    attribute_type_id: id,
    attr_lookup_type_description: name,
    field_type,
    attribute_list_id: findNamed(entries, text)?.id ?? null,
    attribute_text: attributeText(attribute, text),
    fillter_arr: entries,
    list_value: field_type === 'List' ? text : null,
    warranty_from_period: hasWarranty ? dayOf(cells.WarrantyPeriodFrom) : null,
    warranty_to_period: hasWarranty ? dayOf(cells.WarrantyPeriodTo) : null,
  }
}

/** Reads an item from a row of the first sheet, and finds the records that it names. */
function resolveRow(cells: Cells, { levels, hsCodes, attributes }: UploadLists): UploadItem {
  const text = (heading: string) => textOf(cells, heading)
  const places = LEVEL_IDS.map((level) => named(levels[level], text(HEADINGS[level])))
  const ids = LEVEL_IDS.map((level, place) => [level, places[place]?.id ?? null])
  const hsCode = named(hsCodes, text('HSCode'))
  const asked = attributes.filter(({ name }) => Object.hasOwn(cells, name))
  const isAsked = new Set(asked.map(({ name }) => name))

  const sno = text('Sno') ?? ''
  const parts = { brand: text('Brand'), packagingunit: text('PackagingUnit'), color: text('Color') }
  const category = places[2]?.name ?? text('ItemCategory')
  return {
    ...(Object.fromEntries(ids) as Record<LevelId, Id | null>),
    ...parts,
    sno,
    only_code: joinedCode(places.map((place) => place?.code)),
    hs_code_id: hsCode?.id ?? null,
    hs_code_desc: hsCode?.description ?? null,
    itemname: itemName({
      brand: parts.brand,
      colors: parts.color,
      packaging_unit: parts.packagingunit,
      category,
    }),
    barcode: text('BarCode'),
    imagelink: text('ImageLink'),
    attributelist: asked.map((attribute) => attributeEntry(attribute, cells, sno)),
    uom_details: [],
    uom_convertion_details: [],
    cells: Object.fromEntries(
      Object.entries(cells).flatMap(([name, value]) => (isAsked.has(name) ? [] : [[name, plainCell(value)]])),
    ),
  }
}

/** Returns the number of the item to which a unit or a conversion belongs. */
export const itemOf = (cells: Cells) => String(itemNumber(textOf(cells, 'ItemSno')) ?? '')

function unitEntry(cells: Cells, units: Named<Unit>): UnitEntry {
  const [Type, Uom] = [wholeText(cells, 'Type'), textOf(cells, 'Uom')]
  return {
    ItemSno: itemOf(cells),
    Type,
    Uom,
    type_id: UNIT_KINDS.find((kind) => kind === Type) ?? null,
    uom_id: named(units, Uom)?.id ?? null,
  }
}

/** Returns the factor in a cell. For "10%", it is 0.1. */
function factorOf(cell: SheetValue) {
  if (typeof cell !== 'string') return cell as number | null
  const percent = plainPercent(cell)
  // Rounded because 96.4 / 100 is 0.9640000000000001.
  return percent === cell ? plainNumber(cell) : Number((Number(percent) / 100).toPrecision(15))
}

function conversionEntry(cells: Cells, units: Named<Unit>): ConversionEntry {
  const [FromUom, ToUom] = [textOf(cells, 'FromUom'), textOf(cells, 'ToUom')]
  return {
    ItemSno: itemOf(cells),
    FromUom,
    ToUom,
    Factors: factorOf(cells.Factors ?? null),
    from_uom_id: named(units, FromUom)?.id ?? null,
    to_uom_id: named(units, ToUom)?.id ?? null,
  }
}

type Rows = { rows: readonly SheetRow[] }

/**
 * Reads the items of a workbook with their units and conversions. An item without a number gets the highest
 * one plus 1.
 */
export function readItems([items, units, conversions]: readonly Rows[], lists: UploadLists): UploadItem[] {
  const numbers = items!.rows.map(({ cells }) => Number(cells.Sno)).filter(Number.isFinite)
  const next = numbers.reduce((highest, number) => Math.max(highest, number), 0) + 1
  const read = items!.rows.map(({ cells }) =>
    resolveRow({ ...cells, Sno: itemNumber(cells.Sno) ?? next }, lists),
  )

  const bySno = new Map(read.map((item) => [item.sno, item]))
  for (const { cells } of units!.rows) {
    const entry = unitEntry(cells, lists.units)
    bySno.get(entry.ItemSno)?.uom_details.push(entry)
  }
  for (const { cells } of conversions!.rows) {
    const entry = conversionEntry(cells, lists.units)
    bySno.get(entry.ItemSno)?.uom_convertion_details.push(entry)
  }
  return read
}

import { isBlank, sameId, type Id } from '@/kit/values/ids'
import type { Creator } from './creator'

// The units in which an item is counted, sold and bought, and how they convert.

/** Kinds of units, in the order in which they are saved. */
export const UNIT_KINDS = ['Counting UOM', 'Selling UOM', 'Purchase UOM'] as const

export type UnitKind = (typeof UNIT_KINDS)[number]

export interface Unit {
  id: Id
  name: string
}

export interface UnitRow {
  type: UnitKind
  uom_id: Id | null
}

export interface Conversion {
  from_uom_id: Id | null
  to_uom_id: Id | null
  factors: string | number | null
  /** Set if the unit is both bought and sold, and so converts into itself. */
  same_uom_flags?: true
}

/** Each kind has at least one row, and so do the conversions. */
interface ItemUnits {
  kinds: Record<UnitKind, UnitRow[]>
  conversions: Conversion[]
}

export const unitRow = (type: UnitKind, uom_id: Id | null = null): UnitRow => ({ type, uom_id })
export const emptyConversion = (): Conversion => ({ from_uom_id: null, to_uom_id: null, factors: null })

/** Returns the rows, or one empty row to fill in. */
const orEmpty = <Row>(rows: Row[], empty: () => Row) => (rows.length ? rows : [empty()])

const kindsOf = (rowsOf: (kind: UnitKind) => UnitRow[]) =>
  Object.fromEntries(
    UNIT_KINDS.map((kind) => [kind, orEmpty(rowsOf(kind), () => unitRow(kind))]),
  ) as ItemUnits['kinds']

const conversionOf = ({ from_uom_id, to_uom_id, factors }: Conversion): Conversion => ({
  from_uom_id,
  to_uom_id,
  factors,
})

/** Returns the rows to show for an item's saved units, with an empty row wherever there are none. */
export const unitsOf = (
  rows: readonly UnitRow[] = [],
  conversions: readonly Conversion[] = [],
): ItemUnits => ({
  kinds: kindsOf((kind) =>
    rows.filter(({ type }) => type === kind).map(({ uom_id }) => unitRow(kind, uom_id)),
  ),
  conversions: orEmpty(conversions.map(conversionOf), emptyConversion),
})

/** Returns the unit rows of all kinds. */
export const allUnits = ({ kinds }: ItemUnits): UnitRow[] => UNIT_KINDS.flatMap((kind) => kinds[kind])

const chosen = (rows: readonly UnitRow[]) =>
  rows.flatMap(({ uom_id }) => (isBlank(uom_id) ? [] : String(uom_id)))

/**
 * Returns the conversions after units have changed. Units that are both bought and sold get a factor of 1.
 * Empty rows, and other rows from a unit to itself, are removed.
 */
export function deriveConversions({ kinds, conversions }: ItemUnits): Conversion[] {
  const sold = new Set(chosen(kinds['Selling UOM']))
  const both = kinds['Purchase UOM'].filter(
    ({ uom_id }, index, bought) =>
      sold.has(String(uom_id)) && bought.findIndex((other) => sameId(other.uom_id, uom_id)) === index,
  )
  // Two empty sides count as equal too.
  const kept = conversions.filter(({ from_uom_id, to_uom_id }) => !sameId(from_uom_id, to_uom_id))
  const derived = both.map(({ uom_id }): Conversion => ({
    from_uom_id: uom_id,
    to_uom_id: uom_id,
    factors: 1,
    same_uom_flags: true,
  }))
  return orEmpty([...kept, ...derived], emptyConversion)
}

/** Returns the units that the item uses. Only these can be converted. */
export function convertibleUnits(units: ItemUnits, all: readonly Unit[]): Unit[] {
  const used = new Set(chosen(allUnits(units)))
  return all.filter(({ id }) => used.has(String(id)))
}

const TONNE = ['Tonne', 'TONNE', 'Tonnes', 'TONNES', 'tonne', 'tonnes']
const METRE = ['M', 'm', 'Meter', 'Meters', 'METERS', 'meters', 'meter']

/** Fills in the first rows for tenants with QZV, who buy by the tonne and sell by the metre. */
export function qzvPresets({ kinds, conversions }: ItemUnits, all: readonly Unit[]): ItemUnits {
  const named = (names: string[]) => all.find(({ name }) => names.includes(name))?.id ?? null
  const [metre, tonne] = [named(METRE), named(TONNE)]
  const first = (kind: UnitKind, uom_id: Id | null) => [unitRow(kind, uom_id), ...kinds[kind].slice(1)]
  const [conversion, ...others] = conversions
  return {
    kinds: {
      'Counting UOM': first('Counting UOM', metre),
      'Selling UOM': first('Selling UOM', metre),
      'Purchase UOM': first('Purchase UOM', tonne),
    },
    conversions: [{ ...(conversion ?? emptyConversion()), from_uom_id: metre, to_uom_id: tonne }, ...others],
  }
}

/** The units of an item that is copied. */
export interface CopiedUnits {
  count_uom_dtls_arr: { uom_id: Id | null }[]
  selling_uom_dtls_arr: { uom_id: Id | null }[]
  purchase_uom_dtls_arr: { uom_id: Id | null }[]
  item_uom_factors_array: Conversion[]
}

/** Copies the units of another item. If it has none of a kind, the current ones stay. */
export function copiedUnits({ kinds, conversions }: ItemUnits, source: CopiedUnits): ItemUnits {
  const copied = {
    'Counting UOM': source.count_uom_dtls_arr,
    'Selling UOM': source.selling_uom_dtls_arr,
    'Purchase UOM': source.purchase_uom_dtls_arr,
  }
  const factors = source.item_uom_factors_array
  return {
    kinds: kindsOf((kind) =>
      copied[kind].length ? copied[kind].map(({ uom_id }) => unitRow(kind, uom_id)) : kinds[kind],
    ),
    conversions: orEmpty(factors.length ? factors.map(conversionOf) : conversions, emptyConversion),
  }
}

/**
 * Returns the unit rows to save for an item. Empty rows are included, or the last unit could not be removed.
 */
export const unitBodies = (rows: readonly UnitRow[], item_mstr_id: Id | null, { userId }: Creator) =>
  rows.map(({ type, uom_id }) => ({ type, uom_id, item_mstr_id, created_by: userId }))

export const conversionBodies = (rows: readonly Conversion[], item_mstr_id: Id | null, { userId }: Creator) =>
  rows.map((row) => ({ ...conversionOf(row), item_mstr_id, created_by: userId }))

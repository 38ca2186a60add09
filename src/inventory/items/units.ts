import { isBlank, sameId, type Id } from '@/kit/values/ids'
import type { Creator } from './creator'

/** The units in which an item is counted, sold and bought, and how one converts into another. */

/** In the order in which they are stored. */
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
  /** A unit that is bought and sold converts into itself. */
  same_uom_flags?: true
}

/** Each kind has a row at least, and so have the conversions. */
interface ItemUnits {
  kinds: Record<UnitKind, UnitRow[]>
  conversions: Conversion[]
}

export const unitRow = (type: UnitKind, uom_id: Id | null = null): UnitRow => ({ type, uom_id })
export const emptyConversion = (): Conversion => ({ from_uom_id: null, to_uom_id: null, factors: null })

/** Nothing is ever without a row to fill in. */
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

/** What the stored rows of an item look like on the screen; without any, one empty row of each. */
export const unitsOf = (
  rows: readonly UnitRow[] = [],
  conversions: readonly Conversion[] = [],
): ItemUnits => ({
  kinds: kindsOf((kind) =>
    rows.filter(({ type }) => type === kind).map(({ uom_id }) => unitRow(kind, uom_id)),
  ),
  conversions: orEmpty(conversions.map(conversionOf), emptyConversion),
})

/** All unit rows, kind by kind. */
export const allUnits = ({ kinds }: ItemUnits): UnitRow[] => UNIT_KINDS.flatMap((kind) => kinds[kind])

const chosen = (rows: readonly UnitRow[]) =>
  rows.flatMap(({ uom_id }) => (isBlank(uom_id) ? [] : String(uom_id)))

/**
 * The conversions once units have changed: what is bought and sold in the same unit gets a factor of 1, and rows that say
 * nothing go.
 */
export function deriveConversions({ kinds, conversions }: ItemUnits): Conversion[] {
  const sold = new Set(chosen(kinds['Selling UOM']))
  const both = kinds['Purchase UOM'].filter(
    ({ uom_id }, index, bought) =>
      sold.has(String(uom_id)) && bought.findIndex((other) => sameId(other.uom_id, uom_id)) === index,
  )
  // Two empty sides are the same too.
  const kept = conversions.filter(({ from_uom_id, to_uom_id }) => !sameId(from_uom_id, to_uom_id))
  const derived = both.map(({ uom_id }): Conversion => ({
    from_uom_id: uom_id,
    to_uom_id: uom_id,
    factors: 1,
    same_uom_flags: true,
  }))
  return orEmpty([...kept, ...derived], emptyConversion)
}

/** The units between which a conversion can be entered. */
export function convertibleUnits(units: ItemUnits, all: readonly Unit[]): Unit[] {
  const used = new Set(chosen(allUnits(units)))
  return all.filter(({ id }) => used.has(String(id)))
}

const TONNE = ['Tonne', 'TONNE', 'Tonnes', 'TONNES', 'tonne', 'tonnes']
const METRE = ['M', 'm', 'Meter', 'Meters', 'METERS', 'meters', 'meter']

/** Tenants with QZV buy by the tonne and sell by the metre: their first rows begin so. */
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

/** The units of an item that another one is copied from. */
export interface CopiedUnits {
  count_uom_dtls_arr: { uom_id: Id | null }[]
  selling_uom_dtls_arr: { uom_id: Id | null }[]
  purchase_uom_dtls_arr: { uom_id: Id | null }[]
  item_uom_factors_array: Conversion[]
}

/** Takes over the units of another item; what that has none of stays as it is. */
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

/** Unit rows as they are stored for an item; those without a unit go along, or the last one could not be removed. */
export const unitBodies = (rows: readonly UnitRow[], item_mstr_id: Id | null, { userId }: Creator) =>
  rows.map(({ type, uom_id }) => ({ type, uom_id, item_mstr_id, created_by: userId }))

export const conversionBodies = (rows: readonly Conversion[], item_mstr_id: Id | null, { userId }: Creator) =>
  rows.map((row) => ({ ...conversionOf(row), item_mstr_id, created_by: userId }))

import { $api } from '@/frame/requests/http'
import { listOf, noneIfMissing, rowsOrNone } from '@/kit/requests/list-of'
import type { Id } from '@/kit/values/ids'
import type { Attribute } from '../attributes'
import type { Unit } from '../units'
import type { LevelId } from './batch-item'
import type { ExistingItem } from './split-rows'

/** A master record that items refer to. */
export interface Master {
  id: Id
  name: string
  code?: string | null
  description?: string | null
}

const read = async <Row = Master>(table: string) =>
  listOf<Row>(await $api.get(table, { params: { active: true } }))

/** The active master records that items refer to. */
export interface Masters {
  levels: Record<LevelId, Master[]>
  hsCodes: Master[]
  units: Unit[]
}

export async function readMasters(): Promise<Masters> {
  const [divisions, sections, categories, types, classifications, hsCodes, units] = await Promise.all([
    read('division'),
    read('selection'),
    read('item_category'),
    read('item_type'),
    read('item_classification'),
    // Items need no HSN code, so there may be none.
    noneIfMissing(read('hs_code')),
    read<Unit>('uom'),
  ])
  const levels = {
    division_id: divisions,
    section_id: sections,
    item_category_id: categories,
    item_type_id: types,
    item_classification_id: classifications,
  }
  return { levels, hsCodes, units }
}

/** Loads the attributes that the tenant shows for its items. */
export async function readAttributes(): Promise<Attribute[]> {
  const params = { active: true, item_mstrs_id: 'no_item_mstrs_id' }
  const all = await rowsOrNone<Attribute>($api.get('attribute_lookup_type_by_item_mstr', { params }))
  return all.filter(({ is_display }) => is_display)
}

/** Loads the fields of all items that new ones must not repeat. */
export const readExisting = async () => listOf<ExistingItem>(await $api.get('item_mstr_get_all'))

import type { LocationQuery } from 'vue-router'
import type { TreeNode } from '@/kit/grids/tree'
import { toId } from '@/kit/values/ids'
import { LEVELS, type LevelType } from './levels'

type LevelKey = (typeof LEVELS)[number]['key']
/** Keys for the ids of the places above another one. No place can be below a bin. */
type AncestorKey = Exclude<LevelKey, 'bin_mstr_id'>
const ANCESTORS = LEVELS.slice(0, -1).map(({ key }) => key as AncestorKey)

/** From this level on, places share the business centre and the duty of their storage location. */
const SHARING = 2

export type StoragePlace = Record<AncestorKey, number | null> & {
  id: number
  name: string
  typ_of_warehouse: LevelType
  parent_id: number | null
  business_center_id: number | null
  is_duty_free_paid: string | null
  is_testers_stock: boolean | null
  is_damaged_stock: boolean | null
}

export const depthOf = (type: LevelType) => LEVELS.findIndex((level) => level.type === type)
export const levelOf = ({ typ_of_warehouse }: Pick<StoragePlace, 'typ_of_warehouse'>) =>
  LEVELS[depthOf(typ_of_warehouse)]
export const childLevelOf = (place: Pick<StoragePlace, 'typ_of_warehouse'>) =>
  levelOf(place) && LEVELS[depthOf(place.typ_of_warehouse) + 1]

/**
 * Returns the address for editing a place, or for adding one below it. Without a place, for adding a site.
 */
export function levelQuery(place: StoragePlace | null, mode: 'Add' | 'Edit') {
  const depth = place ? depthOf(place.typ_of_warehouse) : -1
  const target = mode === 'Edit' ? depth : depth + 1
  const { path, key } = LEVELS[target]!
  const above = ANCESTORS.slice(0, target).map((ancestor, index) => [
    ancestor,
    index === depth ? place!.id : place![ancestor],
  ])
  const shared = place &&
    target >= SHARING && {
      passing_business_center_id: place.business_center_id,
      is_duty_free_paid: place.is_duty_free_paid,
    }
  const own = mode === 'Edit' ? place!.id : null
  return { path, query: { ...Object.fromEntries(above), [key]: own, ...shared, typ_of_status: mode } }
}

/** Reads an id from an address. */
function idIn(query: LocationQuery, key: string): number | null {
  const id = Number(toId(query[key]))
  return id > 0 ? id : null
}

/** Returns the id of the place to edit, or null if one is added. */
export const placeIn = (query: LocationQuery, type: LevelType) => idIn(query, LEVELS[depthOf(type)]!.key)

/** Returns a new place with its position, and with what it shares with the places above it. */
export function newPlace(type: LevelType, query: LocationQuery): Omit<StoragePlace, 'id' | 'name'> {
  const depth = depthOf(type)
  const above = ANCESTORS.map((key, index) => [key, index < depth ? idIn(query, key) : null])
  const parent = LEVELS[depth - 1]
  return {
    typ_of_warehouse: type,
    parent_id: parent ? idIn(query, parent.key) : null,
    ...(Object.fromEntries(above) as Record<AncestorKey, number | null>),
    business_center_id: idIn(query, 'passing_business_center_id'),
    is_duty_free_paid: query.is_duty_free_paid ? String(query.is_duty_free_paid) : null,
    is_testers_stock: false,
    is_damaged_stock: false,
  }
}

/** Returns what a place shares with the one above it. This may have changed since the address was made. */
export const sharedBelow = (parent: StoragePlace, type: LevelType) =>
  depthOf(type) < SHARING
    ? {}
    : { business_center_id: parent.business_center_id, is_duty_free_paid: parent.is_duty_free_paid }

/** Arranges the places as a tree. Places below an inactive one are left out. */
export function buildTree(places: readonly StoragePlace[]): TreeNode<StoragePlace>[] {
  const below = new Map<string | null, StoragePlace[]>()
  for (const place of places) {
    const parent = place.parent_id === null ? null : String(place.parent_id)
    const siblings = below.get(parent)
    if (siblings) siblings.push(place)
    else below.set(parent, [place])
  }
  const nodesUnder = (parent: string | null): TreeNode<StoragePlace>[] =>
    (below.get(parent) ?? []).map((data) => ({ key: data.id, data, children: nodesUnder(String(data.id)) }))
  return nodesUnder(null)
}

import { filledForm } from '@/kit/forms/filled-form'
import { restoreBlanks } from '@/kit/forms/restore-blanks'
import { fingerprint } from '@/kit/forms/unsaved'
import { isBlank, sameId, type Id } from '@/kit/values/ids'
import { PLACE, STREET } from '../address/address'

/** A block or wing of a building. */
export interface Block {
  id: Id | null
  block_wing: string | null
  no_of_floors: string | number | null
  no_of_lifts: string | number | null
}

/** The empty form of a building. */
const BLANK = {
  buildingname: '',
  ownedby: '',
  type_of_building: null as Id | null,
  no_of_building: null as string | number | null,
  ...STREET,
  area_id: null as Id | null,
  ...PLACE,
  nearest_building: '',
  liftcode: '',
  distance: null as string | number | null,
}

export type BuildingForm = typeof BLANK & { building_blocks: Block[] }

/** A building as it was loaded. If it has no blocks, the server may send null. */
type ReadBuilding = typeof BLANK & { building_blocks: Block[] | null }

/** A saved building. The page that edits a single building leaves out its name and customer. */
export type StoredBuilding = Partial<ReadBuilding> & { id: Id; customer_id?: Id }
export type Building = ReadBuilding & { id: Id; customer_id: Id; building_code: string | null }

const blockOf = ({ id, block_wing, no_of_floors, no_of_lifts }: Block): Block => ({
  id,
  block_wing,
  no_of_floors,
  no_of_lifts,
})

export const formOf = (stored: Partial<Building> = {}): BuildingForm => ({
  ...filledForm(BLANK, stored),
  building_blocks: (stored.building_blocks ?? []).map(blockOf),
})

type CustomerPlace = typeof STREET & typeof PLACE & { customername: string; area: Id | null }

/** Returns the form for a new building, with the address of its customer. */
export const atCustomer = (customer: CustomerPlace): BuildingForm =>
  formOf({
    ...filledForm({ ...STREET, ...PLACE }, customer),
    ownedby: customer.customername,
    area_id: customer.area,
  })

const { pincode: _, ...REGION } = PLACE

/**
 * Returns the form of a new building after the customer's address has changed. What the user has entered
 * stays. Country, state and city only change together.
 */
export function withNewAddress(form: BuildingForm, before: BuildingForm, now: BuildingForm): BuildingForm {
  const isEntered = (field: string) =>
    fingerprint(Reflect.get(form, field)) !== fingerprint(Reflect.get(before, field))
  const keepsRegion = Object.keys(REGION).some(isEntered)
  const entered = Object.entries(form).filter(([field]) => (field in REGION ? keepsRegion : isEntered(field)))
  // Blocks in which nothing has been entered yet stay, too.
  return { ...now, ...Object.fromEntries(entered), building_blocks: form.building_blocks }
}

/** The maximum number of blocks, which guards against typing errors. */
export const MOST_BLOCKS = 100

/** Adds empty blocks until there are as many as entered. Never removes any. */
export function withBlocks(blocks: readonly Block[], count: unknown): Block[] {
  const missing = Number(count) <= MOST_BLOCKS ? Math.floor(Number(count)) - blocks.length : 0
  const blank = () => ({ id: null, block_wing: null, no_of_floors: null, no_of_lifts: null })
  return [...blocks, ...Array.from({ length: Math.max(missing, 0) || 0 }, blank)]
}

/** Removes new blocks beyond the entered number in which nothing has been filled in. */
export const withoutEmptyBlocks = (blocks: Block[], count: unknown): Block[] =>
  !isBlank(count) && blocks.length > Number(count)
    ? blocks.filter((block, place) => place < Number(count) || !Object.values(block).every(isBlank))
    : blocks

/** Returns a changed building as it is saved, with its new and its existing blocks also sent separately. */
export function updateOf(form: BuildingForm, stored: StoredBuilding) {
  const { buildingname, ...fields } = restoreBlanks(form, formOf(stored), stored)
  const { id, customer_id } = stored
  const added = form.building_blocks.filter((block) => isBlank(block.id))
  const kept = form.building_blocks.filter((block) => !isBlank(block.id))
  return {
    building: { id, ...(customer_id !== undefined && { customer_id, buildingname }), ...fields },
    blocks_insrt: added.length ? added : 'no_values_insrt',
    blocks_update: kept.length ? kept : 'no_values_update',
  }
}

/**
 * Merges the entered blocks with the changes of others since they were `read`. New blocks that an earlier
 * attempt did save, with the names in `tried`, are not created again.
 */
export function mergeBlocks(
  mine: readonly Block[],
  now: readonly Block[],
  read: readonly Block[],
  tried: readonly Block[],
): Block[] {
  const sameIn = (blocks: readonly Block[], { id }: Block) => blocks.find((block) => sameId(block.id, id))
  const added = now.filter((block) => !sameIn(read, block))
  const merged = mine.map((block, place) => {
    if (isBlank(block.id)) {
      const found = added.findIndex(({ block_wing }) => block_wing === tried[place]?.block_wing)
      return found < 0 ? block : { ...block, id: added.splice(found, 1)[0]!.id }
    }
    const before = sameIn(read, block)
    return (before && fingerprint(before) === fingerprint(block) && sameIn(now, block)) || block
  })
  return [...merged, ...now.filter((block) => !sameIn(merged, block))]
}

/** Gives the entered blocks the ids of those that an earlier attempt has saved. */
export const withStoredBlocks = (form: BuildingForm, { building_blocks }: Building): BuildingForm => ({
  ...form,
  building_blocks: form.building_blocks.map((block, place) => ({
    ...block,
    id: building_blocks?.[place]?.id ?? null,
  })),
})

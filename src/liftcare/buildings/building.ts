import { filledForm } from '@/kit/forms/filled-form'
import { blanksAsRead } from '@/kit/forms/blanks-as-read'
import { fingerprint } from '@/kit/forms/unsaved'
import { isBlank, sameId, type Id } from '@/kit/values/ids'
import { PLACE, STREET } from '../address/address'

/** A part of a building with lifts of its own. */
export interface Block {
  id: Id | null
  block_wing: string | null
  no_of_floors: string | number | null
  no_of_lifts: string | number | null
}

/** What the form holds of a building. */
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

/** A building as it was read, which goes back so: one without blocks may say so by null. */
type ReadBuilding = typeof BLANK & { building_blocks: Block[] | null }

/** What is stored of a building; its own page knows neither its customer nor its name. */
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

/** A new building stands where its customer is, unless somebody says otherwise. */
export const atCustomer = (customer: CustomerPlace): BuildingForm =>
  formOf({
    ...filledForm({ ...STREET, ...PLACE }, customer),
    ownedby: customer.customername,
    area_id: customer.area,
  })

/** More blocks than any building has; a slip of the finger makes no thousands. */
export const MOST_BLOCKS = 100

/** The blocks with as many new ones as are missing; those that are there stay, whatever the number. */
export function withBlocks(blocks: readonly Block[], count: unknown): Block[] {
  const missing = Number(count) <= MOST_BLOCKS ? Math.floor(Number(count)) - blocks.length : 0
  const blank = () => ({ id: null, block_wing: null, no_of_floors: null, no_of_lifts: null })
  return [...blocks, ...Array.from({ length: Math.max(missing, 0) || 0 }, blank)]
}

/** A changed building as it is written: its new blocks beside those that are stored. */
export function updateOf(form: BuildingForm, stored: StoredBuilding) {
  const { buildingname, ...fields } = blanksAsRead(form, formOf(stored), stored)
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
 * The blocks as entered, over what others have made of those that were `read`. New ones that an earlier try has stored
 * after all, under the names `tried` then, are stored no second time.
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

/** The first blocks of a building that was stored in an earlier try are those entered then. */
export const withStoredBlocks = (form: BuildingForm, { building_blocks }: Building): BuildingForm => ({
  ...form,
  building_blocks: form.building_blocks.map((block, place) => ({
    ...block,
    id: building_blocks?.[place]?.id ?? null,
  })),
})

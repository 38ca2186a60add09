import { $api } from '@/frame/requests/http'
import { createOnce } from '@/kit/requests/create-once'
import { rowsOrNone } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { FinalError } from '@/kit/requests/save-failure'
import { changeShared, sharedEntries } from '@/kit/requests/shared-record'
import { sameValues, sameId, type Id } from '@/kit/values/ids'
import { ADDRESS_NAMED } from '../address/address'
import { savedIn } from '../answered'
import type { Customer } from '../customers/customer'
import type { BuildingBlock } from '../lifts/record/building'
import {
  formOf,
  mergeBlocks,
  updateOf,
  withStoredBlocks,
  type Block,
  type Building,
  type BuildingForm,
  type StoredBuilding,
} from './building'
import type { Contact } from './contact'

/** Fields that are named in the message if someone else has changed them too. */
const NAMED = {
  buildingname: 'the name',
  type_of_building: 'the type',
  ...ADDRESS_NAMED,
  area_id: 'the address',
}

/** Loads the buildings of a customer, each with its contacts. */
export async function readBuildings(customer_id: Id) {
  const buildings = await rowsOrNone<Building & { customer_dtl: Customer; contacts: Contact[] | null }>(
    $api.get('building_and_contacts_bycustomer', { params: { customer_id } }),
  )
  return buildings.map((building) => ({ ...building, contacts: building.contacts ?? [] }))
}

const findBuilding = async (customer_id: Id, id: Id) =>
  (await readBuildings(customer_id)).find((one) => sameId(one.id, id))

/** Deletes a building. Throws if there are still lifts in it, because the server may not check this. */
export async function deleteBuilding(building_id: Id) {
  const blocks = await rowsOrNone<BuildingBlock>($api.get('get_building_blocks', { params: { building_id } }))
  if (blocks.some(({ lift_code }) => [lift_code].flat().some(Boolean)))
    throw new FinalError('There are still lifts in this building.')
  await $api.delete(path`building_with_blocks/${building_id}`)
}

const put = async (form: BuildingForm, stored: StoredBuilding): Promise<Building> =>
  savedIn(await $api.put(path`building_with_blocks/${stored.id}`, updateOf(form, stored)))

/**
 * Returns a function that saves a building with its current entries, and returns it as saved. `known` returns
 * the existing buildings, so that none of them is mistaken for a new one.
 */
export const buildingWriter = (
  customer_id: Id,
  stored: Building | null,
  known: () => readonly Building[],
): ((form: BuildingForm) => Promise<Building>) =>
  stored ? buildingChanger(stored, () => findBuilding(customer_id, stored.id)) : creator(customer_id, known)

function creator(customer_id: Id, known: () => readonly Building[]) {
  /** The building that an earlier attempt saved, with later corrections. */
  let corrected: Building | undefined
  const create = createOnce({
    known,
    find: async (sent: BuildingForm) =>
      (await readBuildings(customer_id)).filter((one) =>
        sameValues(one, sent, 'buildingname', 'type_of_building', 'streetsector'),
      ),
    create: async (form): Promise<Building> =>
      savedIn(await $api.post('building', { building: { id: null, customer_id, ...form } })),
    change: (created, form) =>
      changeShared({
        held: created as Building,
        look: () => findBuilding(customer_id, created.id),
        write: async (now) => (corrected = await put(withStoredBlocks(form, now), now)),
      }),
  })
  return async (form: BuildingForm) => {
    const created = await create(form)
    return corrected ?? created
  }
}

/** Returns a function that saves changes to a building, and keeps those of others since it was loaded. */
export function buildingChanger<Stored extends StoredBuilding>(
  stored: Stored,
  look: () => Promise<Stored | undefined>,
) {
  const { building_blocks: before, ...fields } = formOf(stored)
  const merge = sharedEntries(fields, NAMED, 'other details')
  let tried: Block[] = []

  return ({ building_blocks: mine, ...form }: BuildingForm) =>
    changeShared({
      held: stored,
      look,
      write(now) {
        const { building_blocks: theirs, ...others } = formOf(now)
        const building_blocks = mergeBlocks(mine, theirs, before, tried)
        const merged = merge(form, others)
        tried = mine.map((block) => ({ ...block }))
        return put({ ...merged, building_blocks }, now)
      },
    })
}

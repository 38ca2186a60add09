import { $api } from '@/frame/http'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { changeShared, sharedEntries } from '@/kit/requests/shared-record'
import { TellingError } from '@/kit/requests/save-failure'
import { alike, sameId, type Id } from '@/kit/values/ids'
import { ADDRESS_NAMED } from '../address/address'
import { savedIn } from '../answered'
import type { Customer } from '../customers/customer'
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

/** What the user is told of when somebody else has changed it as well. */
const NAMED = {
  ...{ buildingname: 'the name', type_of_building: 'the type' },
  ...{ ...ADDRESS_NAMED, area_id: 'the address' },
}

/** The buildings of a customer, each with its contacts. */
export const readBuildings = async (customer_id: Id) =>
  listOf<Building & { customer_dtl: Customer; contacts: Contact[] }>(
    await $api.get('building_and_contacts_bycustomer', { params: { customer_id } }),
  )

async function readBuilding(customer_id: Id, id: Id) {
  const now = (await readBuildings(customer_id)).find((one) => sameId(one.id, id))
  if (!now) throw new TellingError('This building has been deleted by somebody else meanwhile.')
  return now
}

const put = async (form: BuildingForm, stored: StoredBuilding): Promise<Building> =>
  savedIn(await $api.put(path`building_with_blocks/${stored.id}`, updateOf(form, stored)))

/** Stores one building of a customer, at every save what is entered then, and answers it as stored. */
export const buildingWriter = (
  customer_id: Id,
  stored: Building | null,
): ((form: BuildingForm) => Promise<Building>) =>
  stored ? buildingChanger(stored, () => readBuilding(customer_id, stored.id)) : creator(customer_id)

function creator(customer_id: Id) {
  /** What an earlier try has stored, as corrected since. */
  let corrected: Building | undefined
  const create = createOnce({
    find: async (sent: BuildingForm) =>
      (await readBuildings(customer_id)).filter((one) =>
        alike(one, sent, 'buildingname', 'type_of_building', 'streetsector'),
      ),
    create: async (form): Promise<Building> =>
      savedIn(await $api.post('building', { building: { id: null, customer_id, ...form } })),
    async change({ id }, form) {
      const building = await readBuilding(customer_id, id)
      corrected = await put(withStoredBlocks(form, building), building)
    },
  })
  return async (form: BuildingForm) => {
    const created = await create(form)
    return corrected ?? created
  }
}

/** Changes one building, over what others have made of it since it was read. */
export function buildingChanger(stored: StoredBuilding, read: () => Promise<StoredBuilding>) {
  const { building_blocks: before, ...fields } = formOf(stored)
  const merge = sharedEntries(fields, NAMED, 'other details')
  let tried: Block[] = []

  return ({ building_blocks: mine, ...form }: BuildingForm) =>
    changeShared({
      read,
      write(now) {
        const { building_blocks: theirs, ...others } = formOf(now)
        const building_blocks = mergeBlocks(mine, theirs, before, tried)
        const merged = merge(form, others)
        tried = mine.map((block) => ({ ...block }))
        return put({ ...merged, building_blocks }, now)
      },
    })
}

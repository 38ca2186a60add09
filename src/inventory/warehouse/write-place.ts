import { $api } from '@/frame/requests/http'
import { recordWriter } from '@/frame/masters/write-record'
import { session } from '@/frame/session/session'
import { restoreBlanks } from '@/kit/forms/restore-blanks'
import { listOf, noneIfMissing } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { recordOrRow } from '@/kit/requests/record-or-row'
import { sendEach } from '@/kit/requests/send-all'
import { reasonOf, ExplainedError } from '@/kit/requests/save-failure'
import { changeShared, sharedEntries, stillListed } from '@/kit/requests/shared-record'
import { sameValues, sameId } from '@/kit/values/ids'
import { comparable, sameText } from '@/kit/values/same-text'
import { isOff } from '@/kit/values/switches'
import { LEVELS } from './levels'
import { depthOf, levelOf, sharedBelow, type StoragePlace } from './storage-place'

type Read = Partial<StoragePlace> & { active?: boolean }
type NewPlace = Omit<StoragePlace, 'id'> & Record<string, unknown>

/** Returns the fields of a saved place that the form has. */
const sameFields = (form: NewPlace, stored: StoragePlace) =>
  Object.fromEntries(
    Object.keys(form).map((field) => [field, Reflect.get(stored, field) ?? null]),
  ) as unknown as NewPlace

const readPlaces = async () =>
  listOf<StoragePlace>(await $api.get('ware_house_with_expand_records', { params: { active: true } }))

const GONE = 'This storage place has been inactivated in the meantime.'

/**
 * Returns functions that load a saved place from the list of active ones. The list lacks the fields that only
 * bins have, so a bin is loaded by itself if the server supports it. `look` loads the place in the same way
 * as `open`, so that both return the same fields.
 */
export function placeReader(id: number, isBin: boolean) {
  const readRow = () => stillListed(readPlaces, { id }, GONE)
  const readBin = async () => (await $api.get<{ data: Read }>(path`ware_house/${id}`)).data.data
  let look: () => Promise<Read> = isBin ? readBin : readRow
  const readRows = () => {
    look = readRow
    return readPlaces()
  }
  return { open: () => recordOrRow<Read>(id, look, readRows) as Promise<StoragePlace>, look: () => look() }
}

/**
 * Returns a function that saves a new or edited place. Places directly below the same one need different
 * names. `look` reloads a saved place.
 */
export function placeWriter(look?: () => Promise<Read>) {
  const writer = recordWriter(
    { client: $api, table: 'ware_house' },
    {
      find: async (sent) =>
        (await readPlaces()).filter((place) => sameValues(place, sent, 'name', 'parent_id')),
    },
  )

  let merge: ReturnType<typeof sharedEntries<NewPlace>> | undefined

  async function change(place: NewPlace, stored: StoragePlace) {
    merge ??= sharedEntries(sameFields(place, stored), { name: 'the name' }, 'other entries')
    return changeShared<StoragePlace & Read, NewPlace>({
      held: stored,
      look,
      obstacle: ({ active }) => isOff(active) && GONE,
      async write(now) {
        const before = sameFields(place, now)
        const merged = merge!(place, before)
        const ware_house = restoreBlanks(merged, before, now)
        await writer.change(stored.id, { ...ware_house, updated_by: session.text('USER_ID') })
        return merged
      },
    })
  }

  /** Returns what is wrong with the name, or "" once the place is saved. */
  return async function write(place: NewPlace, stored?: StoragePlace): Promise<string> {
    const places = await noneIfMissing(readPlaces())
    const { label } = levelOf(place)!
    const parent = places.find(({ id }) => sameId(id, place.parent_id))
    if (place.parent_id && !parent) {
      const above = LEVELS[depthOf(place.typ_of_warehouse) - 1]!.label
      throw new ExplainedError(`The ${above} above it is no longer in use.`)
    }
    const name = comparable(place.name)
    const isTaken = places.some(
      (other) =>
        sameId(other.parent_id, place.parent_id) &&
        sameText(other.name, place.name) &&
        !sameId(other.id, stored?.id),
    )
    if (isTaken && !writer.isTried(name)) return `${label} Already Exist`

    if (stored) await shareWithPlacesBelow({ ...(await change(place, stored)), id: stored.id }, places)
    else {
      const shared = parent && sharedBelow(parent, place.typ_of_warehouse)
      await writer.add({ ...place, ...shared, created_by: session.text('USER_ID') }, name)
    }
    return ''
  }
}

/** Applies the business centre and the duty of a storage location to everything in it. */
async function shareWithPlacesBelow(location: StoragePlace, places: readonly StoragePlace[]) {
  if (location.typ_of_warehouse !== 'StorageLocationMaster') return
  const others = places.filter(
    (place) =>
      sameId(place.storage_location_id, location.id) &&
      !sameValues(place, location, 'business_center_id', 'is_duty_free_paid'),
  )
  const { business_center_id, is_duty_free_paid } = location
  try {
    await sendEach(others, ({ id }) =>
      $api.put(`ware_house/${id}`, { ware_house: { business_center_id, is_duty_free_paid } }),
    )
  } catch (error) {
    throw new ExplainedError(
      `The Storage Location is saved, but its business centre and duty are not applied to everything in it. ${reasonOf(error)}`,
    )
  }
}

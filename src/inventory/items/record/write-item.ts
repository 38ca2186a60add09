import { $api } from '@/frame/requests/http'
import { createOnce } from '@/kit/requests/create-once'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { ExplainedError } from '@/kit/requests/save-failure'
import { changeShared, sharedEntries } from '@/kit/requests/shared-record'
import { isSameMoment } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'
import { isOff } from '@/kit/values/switches'
import { signedIn, type Creator } from '../creator'
import { NOT_REJECTED, readStored } from '../stored-items'
import { clashIn, clashQuestion, creation, fieldsOf, type ItemFields, type StoredItem } from './item'
import type { Labels } from './labels'

/**
 * Finds the items that look like one that was sent: those with its bar code, or if it has none, those created
 * at the same moment with its code and name. Only a rejected item can have had the bar code before.
 */
async function itemsLike({ bar_code, only_code, name }: ItemFields, sentAt: string) {
  if (bar_code) return readStored({ bar_code: [bar_code], approved_status: NOT_REJECTED })
  const found = await readStored({ search_Text_value: name?.trim() })
  return found.filter(
    (one) => one.item_code === only_code && one.name === name && isSameMoment(one.created_date, sentAt),
  )
}

export const readItem = async (id: Id): Promise<StoredItem> =>
  (await $api.get<{ data: StoredItem }>(path`item/${id}`)).data.data

/** Groups fields that depend on each other, so that changes to them by two people are not mixed. */
const grouped = ({ image_name, image_url, ...item }: ItemFields) => {
  const { name, brand, colors, packaging_unit, ware_house_id, vendor_bar_code, ...place } = item
  return {
    name,
    brand,
    colors,
    packaging_unit,
    ware_house_id,
    vendor_bar_code,
    place,
    picture: { image_name, image_url },
  }
}
const flat = ({ place, picture, ...item }: ReturnType<typeof grouped>): ItemFields => ({
  ...item,
  ...place,
  ...picture,
})
const NAMED = {
  name: 'the name',
  ware_house_id: 'the warehouse',
  place: 'the place of the item',
  picture: 'the picture',
}

/** What differs between the forms that save items. */
interface Written {
  body: (item: ItemFields) => object
  /** The labels of the form's fields. */
  labels: Labels
  /** Returns the approval fields of a new item. */
  status: (creator: Creator) => object
}

/**
 * Returns functions that check whether an item already exists, and save it. A new item is created only once.
 */
export function itemWriter(stored: StoredItem | undefined, { body, labels, status }: Written) {
  let id: Id | null = stored?.id ?? null
  let held = stored
  let merge = stored && sharedEntries(grouped(fieldsOf(stored)), NAMED)

  const put = (id: Id, item: ItemFields) =>
    $api.put(path`item/${id}`, { item: { ...body(item), updated_by: signedIn().userId } })

  /** When the new item was last sent. */
  let sentAt = ''
  const create = createOnce({
    find: (item: ItemFields & { created_by: Id }) => itemsLike(item, sentAt),
    known: () => [],
    create: async (item) => {
      const creator = signedIn()
      sentAt = creator.now
      const sent = { ...body(item), ...creation(creator), ...status(creator) }
      return (await $api.post('item', { item: sent })).data.data as { id: Id }
    },
    change: (record, item) => put(record.id, item),
  })

  return {
    /**
     * Returns a message if another item has the same bar codes or details. Throws if that cannot be checked.
     */
    async clash(item: ItemFields, vendorCodes: readonly string[]): Promise<string> {
      try {
        const own = id ?? (await create.stored())?.id ?? null
        const question = clashQuestion(item, vendorCodes, own)
        return clashIn((await $api.post('validate_item_combination_and_barcode', question)).data, labels)
      } catch (error) {
        logFailure('Check of an item', error)
        throw new ExplainedError('It could not be checked whether this item already exists. Try again.')
      }
    },

    async write(item: ItemFields): Promise<Id> {
      const known = id
      if (known)
        await changeShared({
          held: held!,
          look: () => readItem(known),
          obstacle: ({ active }) => isOff(active) && 'This item has been inactivated in the meantime.',
          write: (now) => put(known, flat(merge!(grouped(item), grouped(fieldsOf(now))))),
        })
      else id = (await create({ ...item, created_by: signedIn().userId })).id
      held ??= { ...item, id: id! }
      merge ??= sharedEntries(grouped({ ...item }), NAMED)
      return id!
    },
  }
}

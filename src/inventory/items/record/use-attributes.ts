import { reactive } from 'vue'
import { $api } from '@/frame/requests/http'
import { listOf } from '@/kit/requests/list-of'
import type { Id } from '@/kit/values/ids'
import {
  attributeBodies,
  copiedAttributes,
  withArea,
  withShelfLife,
  withTracking,
  type Attribute,
  type AttributeValue,
} from '../attributes'
import { signedIn } from '../creator'
import { replaceRows } from './own-save'
import { rowsFor, sharedRows, type ReadRows } from './shared-rows'

/** Loads the tenant's attributes with the values of an item. A new item has no values yet. */
export const readAttributes = (item: Id | null) =>
  rowsFor(
    item,
    $api
      .get('attribute_lookup_type_by_item_mstr', {
        params: { active: true, item_mstrs_id: item ?? 'no_item_mstrs_id' },
      })
      .then(listOf<Attribute>),
  )

export type ItemAttributesModel = ReturnType<typeof useItemAttributes>

/** The attributes of an item. Values that are set before the attributes are loaded are applied afterwards. */
export function useItemAttributes(
  item: () => Id | null,
  closeTOGothrowLanding?: (what: 'Attributes') => void,
) {
  let shelfLife: { days: Attribute['attribute_text'] } | undefined
  let copied: readonly AttributeValue[] = []

  function take(read: readonly Attribute[]) {
    model.list = copiedAttributes(withTracking(read, Boolean(item())), copied)
    if (shelfLife) model.list = withShelfLife(model.list, shelfLife.days)
  }
  /** Keys the attributes by id, so that changes to different ones can be merged. */
  const byId = (list: readonly Attribute[]) =>
    Object.fromEntries(list.map((attribute) => [`id ${attribute.id}`, attribute]))

  const shared: ReadRows = sharedRows({
    name: 'the attributes',
    read: async () => byId(await readAttributes(item())),
    held: () => byId(model.list),
    take: (attributes) => take(Object.values(attributes)),
  })
  const model = reactive({
    list: [] as Attribute[],
    ...shared,

    /** Sets the shelf life of the item's category, in days. */
    dk(days: Attribute['attribute_text']) {
      shelfLife = { days }
      model.list = withShelfLife(model.list, days)
    },
    copY_attr_item_dataSet({ item_attr_array }: { item_attr_array: readonly AttributeValue[] }) {
      copied = item_attr_array
      model.list = copiedAttributes(model.list, copied)
    },
    /** Calculates the area again after the user has typed a measure. */
    measure() {
      model.list = withArea(model.list)
    },

    AttributesValuesubmit_return_data: (id: Id | null) => attributeBodies(model.list, id, signedIn()),
    /** Saves only the attributes, without converting their values to text. */
    async AttributesValuesubmit(id: Id | null) {
      if (!id) return
      const { userId } = signedIn()
      const rows = model
        .AttributesValuesubmit_return_data(id)
        .map((row, place) => ({
          ...row,
          created_by: userId,
          attribute_text: model.list[place]!.attribute_text,
        }))
      if (await replaceRows('item_mstr_attribute', id, rows, 'Attributes Saved Successfully'))
        closeTOGothrowLanding?.('Attributes')
    },
  })
  return model
}

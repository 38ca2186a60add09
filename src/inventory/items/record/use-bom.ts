import { reactive } from 'vue'
import type { Id } from '@/kit/values/ids'

export type ItemBomModel = ReturnType<typeof useItemBom>

/** The items that a material is made of, and their quantity. */
export function useItemBom() {
  const model = reactive({
    items: [] as Id[],
    quantity: '' as string | number,
    BomValuesSubmitReturnData: (id: Id | null) =>
      model.items.map((bom_item_id) => ({ bom_item_id, quantity: model.quantity, item_mstr_id: id })),
  })
  return model
}

import { reactive, watch } from 'vue'
import { $api } from '@/frame/requests/http'
import { useRecordList } from '@/frame/requests/record-list'
import { listOf } from '@/kit/requests/list-of'
import { isBlank, type Id } from '@/kit/values/ids'
import { signedIn } from '../creator'
import {
  allUnits,
  conversionBodies,
  copiedUnits,
  deriveConversions,
  qzvPresets,
  unitBodies,
  unitsOf,
  type Conversion,
  type CopiedUnits,
  type Unit,
  type UnitRow,
} from '../units'
import { replaceRows } from './own-save'
import { sharedRows, type ReadRows } from './shared-rows'

/** Loads the saved units and conversions of an item. */
export async function readUnits(item: Id): Promise<{ rows: UnitRow[]; conversions: Conversion[] }> {
  const read = (kind: string) =>
    $api.get(`${kind}_to_item_mstr_data`, { params: { active: true, item_mstrs_id: item } })
  const [rows, conversions] = await Promise.all([read('item_uom'), read('item_uom_conversions')])
  return { rows: listOf<UnitRow>(rows), conversions: listOf<Conversion>(conversions) }
}

interface Options {
  /** Whether the tenant buys by the tonne and sells by the metre. */
  qzv_flag?: boolean
  /** Called after the units or the conversions were saved separately. */
  closeTOGothrowLanding?: (what: 'UOMMSTR' | 'UOMConversion') => void
}

export type ItemUnitsModel = ReturnType<typeof useItemUnits>

/** The units of an item. They are kept here to be saved even if their tab was never opened. */
export function useItemUnits(item: () => Id | null, { qzv_flag, closeTOGothrowLanding }: Options = {}) {
  const shared: ReadRows = sharedRows({
    name: 'the units',
    async read() {
      const id = item()
      const { rows, conversions } = id ? await readUnits(id) : {}
      return { units: unitsOf(rows, conversions) }
    },
    held: () => ({ units: { kinds: model.kinds, conversions: model.conversions } }),
    take: ({ units }) => void Object.assign(model, units),
  })
  const model = reactive({
    ...unitsOf(),
    all: useRecordList<Unit>('uom?active=true', { client: $api }),
    ...shared,

    purchase_selling_uom_check() {
      model.conversions = deriveConversions(model)
    },
    copY_uom_item_dataSet: (source: CopiedUnits) => void Object.assign(model, copiedUnits(model, source)),

    Uomsubmit_return_data: (id: Id | null) => unitBodies(allUnits(model), id, signedIn()),
    UomConvertionssubmit_return_data: (id: Id | null) => conversionBodies(model.conversions, id, signedIn()),

    /** Saves only the units. Does nothing if a row has no unit. */
    async Uomsubmit(id: Id) {
      if (allUnits(model).some(({ uom_id }) => isBlank(uom_id))) return
      const rows = model.Uomsubmit_return_data(id)
      if (await replaceRows('item_uom', id, rows, 'UOM Saved Successfully'))
        closeTOGothrowLanding?.('UOMMSTR')
    },
    async UomConvertionssubmit(id: Id) {
      const rows = model.UomConvertionssubmit_return_data(id)
      if (await replaceRows('item_uom_conversions', id, rows, 'UOM Conversion Saved Successfully'))
        closeTOGothrowLanding?.('UOMConversion')
    },
  })

  const isUntouched = () => allUnits(model).every(({ uom_id }) => isBlank(uom_id))
  if (qzv_flag) {
    // Fills in the presets once all units are loaded, unless the item already has a unit.
    const stop = watch(
      () => model.all.count !== undefined && model.reading.state === 'done',
      (isKnown) => {
        if (!isKnown) return
        if (isUntouched()) Object.assign(model, qzvPresets(model, model.all.rows))
        stop()
      },
    )
  }
  return model
}

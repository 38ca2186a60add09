import { computed, reactive, ref, watch, watchEffect, type Ref } from 'vue'
import { useRecordList } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import type { ListedRows } from '@/kit/lists/listed-rows'
import { path } from '@/kit/requests/path'
import { isBlank, sameId, sameValues, type Id } from '@/kit/values/ids'
import type { ApprovedCustomer } from '../../customers/approved-customers'
import type { Building, BuildingBlock } from './building'
import type { LiftField, LiftFields } from './lift'

const NO_POSITION = { address: '', latitude: '', longitude: '', auto_position: false }

/**
 * Provides the options for the place of a lift. Each choice determines the options of the next fields.
 * `copied` contains the saved fields of a copy, which still has the position of the first lift.
 */
export function usePlace(
  form: Ref<LiftFields>,
  customers: ListedRows<ApprovedCustomer>,
  lockedAtFirst: readonly LiftField[],
  copied?: LiftFields,
) {
  const entity = session.text('ENTITY_ID')
  const lists = {
    buildings: useRecordList<Building>(
      () =>
        form.value.customer_id ? path`get_building_bycustomer?customer_id=${form.value.customer_id}` : '',
      { waitsFor: 'Choose a customer first' },
    ),
    blocks: useRecordList<BuildingBlock>(
      () =>
        form.value.building_id
          ? path`get_building_blocks?building_id=${form.value.building_id}&entity_id=${entity}`
          : '',
      { waitsFor: 'Choose a building first' },
    ),
    locations: useRecordList<{ id: Id; location: string }>(() =>
      form.value.area_id
        ? path`getLocation_byArea?active=true&area_id=${form.value.area_id}&entity=${entity}`
        : 'location_mstr?active=true',
    ),
    routes: useRecordList<{ id: Id; routeno: string }>('route_mstr?active=true'),
  }
  watch(() => form.value.customer_id, lists.buildings.readAgain)
  watch(() => form.value.building_id, lists.blocks.readAgain)
  watch(() => form.value.area_id, lists.locations.readAgain)

  const locked = reactive(new Set(lockedAtFirst))
  // Unlocks fields that are empty, or that another choice has cleared, because they have to be filled in.
  watchEffect(() => {
    for (const field of locked) if (isBlank(form.value[field])) locked.delete(field)
  })

  /** Whether the user has unlocked all fields, to move the lift. */
  const moves = ref(false)
  const customerOf = (id: Id | null) => customers.rows.find((customer) => sameId(customer.id, id))

  /**
   * Clears the position of the first lift if the copy is in another building. One entered for the copy stays.
   */
  function movePosition(first: LiftFields) {
    const place = form.value
    const isBack = sameId(place.building_id, first.building_id)
    const [from, to] = isBack ? [NO_POSITION, first] : [first, NO_POSITION]
    if (place.address === from.address) place.address = to.address
    if (!sameValues(place, from, 'latitude', 'longitude')) return
    const { latitude, longitude, auto_position } = to
    Object.assign(place, { latitude, longitude, auto_position })
  }

  return {
    ...lists,

    /**
     * Whether a field cannot be edited. A field is not locked while its options are loading: Tab would skip
     * it, and its text would be typed into the next one. Only the branch needs a customer first, who
     * determines it.
     */
    isLocked(field: LiftField): boolean {
      const { customer_id, branch_id } = form.value
      if (!moves.value) {
        if (locked.has(field)) return true
        if (field === 'branch_id' && branch_id && sameId(customerOf(customer_id)?.branch_id, branch_id))
          return true
      }
      return field === 'branch_id' && isBlank(customer_id)
    },

    /**
     * Whether the user can unlock the place of the lift. Not in a transfer, which sets the place itself.
     */
    canMove: computed(() => !moves.value && locked.has('building_id') && !locked.has('customer_id')),
    move: () => void (moves.value = true),

    chooseCustomer(customer_id: Id | null) {
      const customer = customerOf(customer_id)
      const { customer_id: previous, location, route_no } = form.value
      // If the first customer is found late, the user may already have filled in these fields.
      const kept = isBlank(previous) ? { location, route_no } : { location: null, route_no: null }
      Object.assign(form.value, {
        ...kept,
        customer_id,
        branch_id: customer?.branch_id ?? null,
        no_of_lift: customer?.no_of_lifts ?? null,
        building_id: null,
        block_id: null,
      })
    },

    chooseBuilding(building_id: Id | null) {
      const { area_id, location } = form.value
      const area = lists.buildings.rows.find(({ id }) => sameId(id, building_id))?.area ?? area_id
      const stays = sameId(area, area_id)
      Object.assign(form.value, {
        building_id,
        block_id: null,
        area_id: area,
        location: stays ? location : null,
      })
      if (copied) movePosition(copied)
    },

    chooseArea(area_id: Id | null) {
      Object.assign(form.value, { area_id, location: null })
    },
  }
}

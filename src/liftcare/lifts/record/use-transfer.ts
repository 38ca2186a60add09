import { reactive } from 'vue'
import { $api } from '@/frame/requests/http'
import { fingerprint } from '@/kit/forms/unsaved'
import { listOf } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { FinalError, TellingError } from '@/kit/requests/save-failure'
import { sameId, type Id } from '@/kit/values/ids'
import { sameText } from '@/kit/values/same-text'
import type { ApprovedCustomer } from '../../customers/approved-customers'
import type { Building, BuildingBlock } from './building'
import type { Lift, LiftFields } from './lift'
import { editMode, without, type LiftMode } from './modes'

interface Place {
  customer_id?: Id | null
  building_id?: Id | null
  block_id?: Id | null
}

/** Nothing has to be assigned: the place is there. */
const IS_THERE = 'entry_value'

/** A lift can come back into service from these, or be moved once it is approved. */
const STATUSES = ['LSD', 'MOD', 'Change Customer', 'Cancelled', 'Approved']
export const canBeTransferred = ({ status }: Lift) => STATUSES.includes(status ?? '')

export type Transfer = ReturnType<typeof useTransfer>

/** To whom a lift goes, and into which building and block, by their names. */
export function useTransfer(lift: Lift) {
  const target = reactive({ customer_id: lift.customer_id, building_name: '', block_name: '' })
  const isOther = () => !sameId(target.customer_id, lift.customer_id)
  const isNamed = () => Boolean(target.building_name.trim() || target.block_name.trim())

  /** The answer to the present question, asked as soon as it can be. */
  let looked: { question: string; status: Promise<string> } | undefined
  function buildingStatus(): Promise<string> {
    if (!isNamed()) return Promise.resolve(IS_THERE)
    const question = fingerprint(target)
    if (looked?.question === question) return looked.status
    const status = $api
      .get('/check_customer_building', { params: { ...target } })
      .then(({ data }) => String(data.status))
    looked = { question, status }
    status.catch(() => (looked = undefined))
    return status
  }

  /** The building and the block that the customer has under these names. */
  async function namedPlace(): Promise<Place> {
    const { customer_id, building_name, block_name } = target
    const buildings = listOf<Building>(await $api.get('get_building_bycustomer', { params: { customer_id } }))
    const building = buildings.find(({ buildingname }) => sameText(buildingname, building_name))
    const params = { building_id: building?.id }
    const blocks = building ? listOf<BuildingBlock>(await $api.get('get_building_blocks', { params })) : []
    const block = blocks.find(({ block_wing }) => sameText(block_wing, block_name))
    if (!block) throw new TellingError('This customer has no such building and block.')
    return { customer_id, building_id: building!.id, block_id: block.id }
  }

  /** Where the lift stands after the transfer, once that is arranged. */
  let place: Place | undefined
  async function assignBuilding() {
    const action = await buildingStatus()
    if (!isNamed()) place = { customer_id: target.customer_id }
    else if (action === IS_THERE) place = await namedPlace()
    else {
      const sent = { ...target, old_customer_id: lift.customer_id, action }
      // From now on the place is there, perhaps also when no answer comes: it is not made a second time.
      looked = undefined
      place = (await $api.post('/assign_building_and_block', sent)).data.data as Place
    }
  }

  const UNSENT = ['reference_type', 'reference_type_value', 'area_id', 'cus_lift_type', 'tcv_certificate']
  const edit = editMode()
  const mode: LiftMode = {
    ...edit,
    required: edit.required.filter((field) => field !== 'area_id'),
    locked: [...edit.locked, 'customer_id'],
    absent: ['area_id', 'cus_lift_type', 'tcv_certificate'],
    ages: ['reference_type', 'year_of_installation'],
    first: {
      before: assignBuilding,
      sends: () => target,
      record: (body) => ({ ...without(body, ...UNSENT), ...place, status: 'Approved' }),
    },
    obstacle: (now) =>
      !canBeTransferred(now) && 'This lift has gone back into service, or into approval, meanwhile.',
    customerOf: (form) => place?.customer_id ?? form.customer_id,
    whole: {
      text: 'Save without transfer',
      before() {
        if (isOther() && !place)
          throw new FinalError('Another customer is chosen: choose the present one, or transfer with "Next".')
      },
      record: (body) => without(body, ...UNSENT),
    },
  }

  return {
    mode,
    target,
    isOther,
    isNamed,

    /** Brings the branch and the places of the customer; the way there is chosen anew. */
    chooseCustomer(form: LiftFields, customer: ApprovedCustomer | undefined) {
      target.customer_id = customer?.id ?? null
      Object.assign(form, {
        location: null,
        route_no: null,
        branch_id: customer?.branch_id ?? null,
        area_id: customer?.area ?? null,
        no_of_lift: customer?.no_of_lifts_present ?? 0,
      })
      this.checkBuilding()
    },
    /** Asks ahead; the transfer waits for the answer, and asks again where there was none. */
    checkBuilding() {
      buildingStatus().catch((error) => logFailure('Building of a customer', error))
    },
  }
}

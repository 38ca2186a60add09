import { reactive, ref } from 'vue'
import { $api } from '@/frame/requests/http'
import { fingerprint } from '@/kit/forms/unsaved'
import type { ListedRows } from '@/kit/lists/listed-rows'
import { listOf, rowsOrNone } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { FinalError, ExplainedError } from '@/kit/requests/save-failure'
import { sameId, type Id } from '@/kit/values/ids'
import { sameText } from '@/kit/values/same-text'
import { findCustomer, type ApprovedCustomer } from '../../customers/approved-customers'
import { addressLines } from './address-lines'
import type { Building, BuildingBlock } from './building'
import type { Lift, LiftFields } from './lift'
import { editMode, without, type LiftMode } from './modes'

interface Place {
  customer_id?: Id | null
  building_id?: Id | null
  block_id?: Id | null
}

interface NamedBlock extends BuildingBlock {
  building_id: Id
  /** Distinguishes the building from others with the same name. */
  place: string
}

async function blocksIn(building: Building): Promise<NamedBlock[]> {
  const params = { building_id: building.id }
  const blocks = await rowsOrNone<BuildingBlock>($api.get('get_building_blocks', { params }))
  const address = addressLines({ ...building, area: null })
    .filter(Boolean)
    .join(' ')
  return blocks.map((block) => {
    const lifts = [block.lift_code ?? []].flat().join(', ')
    return {
      ...block,
      building_id: building.id,
      place: `${address || building.id} Lifts: ${lifts || 'none'}`,
    }
  })
}

/** The status if the building and block already exist. */
const IS_THERE = 'entry_value'

/** The statuses in which a lift can be transferred. */
const STATUSES = ['LSD', 'MOD', 'Change Customer', 'Cancelled', 'Approved']
export const canBeTransferred = ({ status }: Lift) => STATUSES.includes(status ?? '')

export type Transfer = ReturnType<typeof useTransfer>

/**
 * Manages the transfer of a lift to a customer, building and block. The building and block are given by name.
 */
export function useTransfer(lift: Lift) {
  const target = reactive({ customer_id: lift.customer_id, building_name: '', block_name: '' })
  const isOther = () => !sameId(target.customer_id, lift.customer_id)
  const isNamed = () => Boolean(target.building_name.trim() || target.block_name.trim())

  /** The last check of the entered names. It starts as soon as they are known. */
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

  /** The matching blocks, if the customer has several in buildings with the same name, and the one chosen. */
  const alike = reactive({ blocks: [] as NamedBlock[], chosen: null as Id | null })

  /** Returns the building and block that the customer has under the entered names. */
  async function namedPlace(): Promise<Place> {
    const { customer_id, building_name, block_name } = target
    const buildings = listOf<Building>(await $api.get('get_building_bycustomer', { params: { customer_id } }))
    const named = buildings.filter(({ buildingname }) => sameText(buildingname, building_name))
    const blocks = (await Promise.all(named.map(blocksIn)))
      .flat()
      .filter(({ block_wing }) => sameText(block_wing, block_name))
    alike.blocks = blocks
    const block = blocks.length > 1 ? blocks.find(({ id }) => sameId(id, alike.chosen)) : blocks[0]
    if (block) return { customer_id, building_id: block.building_id, block_id: block.id }
    throw new ExplainedError(
      blocks.length
        ? 'This customer has several buildings with that name. Choose one under "Which Building".'
        : 'This customer has no such building and block.',
    )
  }

  /** The place of the lift after the transfer, once it is determined. */
  let place: Place | undefined
  async function assignBuilding() {
    const action = await buildingStatus()
    if (!isNamed()) place = { customer_id: target.customer_id }
    else if (action === IS_THERE) place = await namedPlace()
    else {
      const sent = { ...target, old_customer_id: lift.customer_id, action }
      // Check again next time: the place may exist even after a lost response, and must not be created twice.
      looked = undefined
      place = (await $api.post('/assign_building_and_block', sent)).data.data as Place
    }
  }

  const chosenPlace = () => [target, alike.chosen]
  /** The place chosen for the last transfer in this form, as a fingerprint. */
  const movedTo = ref('')

  /** The number of lifts that the customer has, once it is known. */
  let count: { no_of_lift?: number } = {}
  async function countLifts(customers: ListedRows<ApprovedCustomer>) {
    const customer = await findCustomer(customers, target.customer_id)
    count = customer ? { no_of_lift: customer.no_of_lifts_present ?? 0 } : {}
  }

  const UNSENT = ['reference_type', 'reference_type_value', 'cus_lift_type', 'tcv_certificate']
  const edit = editMode()
  const mode: LiftMode = {
    ...edit,
    required: edit.required.filter((field) => field !== 'area_id'),
    locked: [...edit.locked, 'customer_id'],
    absent: ['area_id', 'cus_lift_type', 'tcv_certificate'],
    ages: ['reference_type', 'year_of_installation'],
    first: {
      async before(customers) {
        await countLifts(customers)
        await assignBuilding()
      },
      sends: chosenPlace,
      record: (body) => ({ ...without(body, ...UNSENT), ...count, ...place, status: 'Approved' }),
      after: () => (movedTo.value = fingerprint(chosenPlace())),
    },
    obstacle: (now) =>
      !canBeTransferred(now) &&
      'In the meantime, this lift has gone back into service or been sent for approval.',
    customerOf: (form) => place?.customer_id ?? form.customer_id,
    whole: {
      get text() {
        return movedTo.value ? 'Save' : 'Save without transfer'
      },
      async before(customers) {
        if (movedTo.value ? movedTo.value !== fingerprint(chosenPlace()) : isOther())
          throw new FinalError(
            `You have chosen another ${movedTo.value ? 'place' : 'customer'}. Choose the current one, or transfer the lift with "Next".`,
          )
        await countLifts(customers)
      },
      record: (body) => ({ ...without(body, ...UNSENT), ...count }),
    },
  }

  return {
    mode,
    target,
    alike,
    isOther,
    isNamed,

    /** Fills in the branch and area of the customer. The location and route have to be chosen again. */
    chooseCustomer(form: LiftFields, customer: ApprovedCustomer | undefined) {
      target.customer_id = customer?.id ?? null
      Object.assign(form, {
        location: null,
        route_no: null,
        branch_id: customer?.branch_id ?? null,
        area_id: customer?.area ?? null,
      })
      this.checkBuilding()
    },
    /** Checks the names in advance. The transfer uses the result, and checks again if this fails. */
    checkBuilding() {
      Object.assign(alike, { blocks: [], chosen: null })
      buildingStatus().catch((error) => logFailure('Building of a customer', error))
    },
  }
}

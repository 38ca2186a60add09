import { computed, reactive, ref, shallowRef } from 'vue'
import { neededRead, type NeededRead } from '@/kit/requests/needed-read'
import { latestOnly } from '@/kit/requests/latest-only'
import { isBlank, sameId } from '@/kit/values/ids'
import type { LiftEntry } from '../../schedules/lift-entry'
import type { Schedule } from '../../schedules/workbench/use-schedule'
import { unplannedLift } from '../write/quoted-lifts'
import { dayAfter, isOpen, readContractLifts, type BroughtIn, type ContractLifts } from './contract-lifts'
import type { Variant } from './variants'

export type QuotationStart = ReturnType<typeof useStart>

/** The start date, and the lifts with the amounts that they bring in. */
export interface Begun {
  day: string | null
  lifts: readonly LiftEntry[]
}

/** Manages the day on which all lifts start, their data as of that day, and the amounts they bring in. */
export function useStart(
  variant: Variant,
  lift_ids: readonly number[],
  opened: ContractLifts,
  schedule: Schedule,
  begun: Begun = { day: null, lifts: [] },
) {
  const day = ref(begun.day)
  const read = shallowRef(opened)
  const reading = shallowRef<NeededRead>()
  const isRead = computed(() => !reading.value || reading.value.state === 'done')
  const latest = latestOnly()

  /** Resets the schedule of all lifts. The amounts entered for the lifts in `brought` are kept. */
  function begin(brought = schedule.lifts) {
    const { lifts, policies } = read.value
    schedule.lifts = lifts.map((lift) => {
      const { accured = null, inadvance = null } = brought.find((one) => sameId(one.lift_id, lift.id)) ?? {}
      return {
        ...unplannedLift(lift, policies, day.value),
        lift_status: lift.lift_status,
        contract_id: lift.contract_id,
        contract_no: lift.contract_no ?? '-',
        previous_contract_per_month: variant.previousPrice(lift) ?? 0,
        accured,
        inadvance,
        merged_date: day.value,
      }
    })
  }
  begin(begun.lifts)

  return reactive({
    day,
    reading,
    isRead,
    lifts: computed(() => read.value.lifts),
    opensOn: computed(() => dayAfter(read.value.lifts.filter(variant.ends))),

    choose(chosen: string | null) {
      if (!chosen || day.value) return
      day.value = chosen
      reading.value = neededRead(async () => {
        const answer = await latest(readContractLifts(lift_ids, chosen))
        if (!answer) return
        read.value = answer
        begin()
      })
    },
    /** Lets the user choose a different day. Discards the periods, payments and amounts entered so far. */
    reset() {
      latest.drop()
      reading.value = undefined
      day.value = null
      schedule.pay({ payment_frequency: null, payment_term_id: null, tax_mstr_id: null })
      begin([])
    },
    adjust(id: number, brought: BroughtIn) {
      schedule.lifts = schedule.lifts.map((lift) => (lift.lift_id === id ? { ...lift, ...brought } : lift))
    },

    /** Whether leaving the page would lose entries. */
    hasEntries: () => Boolean(day.value) || schedule.lifts.some(({ accured }) => !isBlank(accured)),
    /** Returns why the schedule cannot be planned yet, or an empty string. */
    fault() {
      if (!day.value) return variant.noStart
      if (!isRead.value) return 'The lifts have not been loaded yet.'
      const misses = variant.adjusts && read.value.lifts.some((lift) => isOpen(lift, schedule.lifts))
      return misses ? 'Please Enter Adjustment values for all Lift' : ''
    },
  })
}

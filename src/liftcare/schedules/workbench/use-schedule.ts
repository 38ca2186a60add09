import { computed, reactive, shallowRef } from 'vue'
import type { LiftEntry, Typed } from '../lift-entry'
import {
  consolidated,
  fitsPeriods,
  totalWithTax,
  withInstalments,
  type PaymentChoice,
  type PaymentRules,
} from '../payments'
import { paymentSpan, totalBasicValue, type FirstHike } from '../periods'
import { withOwnDays, withVisitsInSpan } from '../visits'

/** The rules for calculating a schedule, which differ between pages. */
export interface ScheduleRules extends PaymentRules {
  firstHike: FirstHike
}

export interface PaymentEntries extends PaymentChoice {
  credit_days: Typed
}

const noPayment = (): PaymentEntries => ({
  payment_frequency: null,
  payment_term_id: null,
  tax_mstr_id: null,
  paymentYrRadio: 'moving',
  credit_days: 0,
})

export type Schedule = ReturnType<typeof useSchedule>

/**
 * Holds the lifts of a quotation or contract and how they are paid, with everything calculated from that.
 * Lifts are replaced, never changed in place, so that hundreds of them need no deep reactivity.
 */
export function useSchedule(
  rules: ScheduleRules,
  start: { lifts: readonly LiftEntry[]; payment?: PaymentEntries },
) {
  const lifts = shallowRef(start.lifts)
  const payment = shallowRef(start.payment ?? noPayment())
  /** The lifts whose instalments already match the current payment choices. */
  let paid = new WeakSet<LiftEntry>()

  function withPayments(lift: LiftEntry, isPaid = false): LiftEntry {
    const [next] = isPaid ? [lift] : withInstalments([lift], payment.value, rules)
    paid.add(next!)
    return next!
  }

  return reactive({
    rules,
    lifts,
    payment,
    total_basic_value: computed(() => totalBasicValue(lifts.value)),
    total_value_with_tax: computed(() => totalWithTax(totalBasicValue(lifts.value), payment.value)),
    span: computed(() => paymentSpan(lifts.value)),
    consolidated: computed(() => consolidated(lifts.value)),

    /** Applies changed periods: the visits run through them again, and the instalments are recalculated. */
    takePeriods(changed: readonly LiftEntry[]) {
      lifts.value = changed.map((lift) => withPayments(withVisitsInSpan(lift), paid.has(lift)))
    },
    /** Applies visits that have start dates of their own. */
    takeVisits(changed: readonly LiftEntry[]) {
      lifts.value = changed.map((lift) => ({ ...lift, visit_schedule: lift.visit_schedule.map(withOwnDays) }))
    },
    /**
     * Recalculates instalments that are missing or no longer fit the periods: these may have been saved without
     * them. Returns whether there were any.
     */
    renewPayments(): boolean {
      const before = lifts.value
      lifts.value = before.map((lift) => {
        const next = withPayments(lift)
        return fitsPeriods(lift, next) ? lift : next
      })
      return lifts.value.some((lift, place) => lift !== before[place])
    },
    pay(change: Partial<PaymentEntries>) {
      payment.value = { ...payment.value, ...change }
      if ('credit_days' in change) return
      paid = new WeakSet()
      lifts.value = lifts.value.map((lift) => withPayments(lift))
    },
  })
}

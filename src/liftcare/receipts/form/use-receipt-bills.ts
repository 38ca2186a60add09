import { computed, markRaw, reactive, ref } from 'vue'
import { sumOf } from '@/kit/values/money'
import { layOnBills, type Amount, type Bill } from '../bills/bill'

/** The bills that a receipt is laid on, and what is left over. */
export function useReceiptBills() {
  const bills = ref<Bill[]>([])
  const previous = ref<Amount>(0)
  const excess = ref(0)

  return reactive({
    bills,
    /** What earlier receipts have left over. */
    previous,
    excess,
    total: computed(() => sumOf([previous.value ?? 0, excess.value])),
    csr: false,

    /** Takes bills as they are laid out already. */
    take(read: readonly Bill[], left: { previous: Amount; excess: Amount }) {
      // A contract can have hundreds of lifts on each bill, which nobody changes here.
      bills.value = read.map((bill) => ({ ...bill, lifts: markRaw(bill.lifts) }))
      previous.value = left.previous
      excess.value = Number(left.excess) || 0
    },
    lay(amount: Amount) {
      const laid = layOnBills(amount, bills.value)
      laid.bills.forEach(({ allocated_amount, receipt_outstanding }, place) =>
        Object.assign(bills.value[place]!, { allocated_amount, receipt_outstanding }),
      )
      excess.value = laid.excess
    },
  })
}
export type ReceiptBills = ReturnType<typeof useReceiptBills>

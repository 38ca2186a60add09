import { computed, markRaw, reactive, ref } from 'vue'
import { sumOf } from '@/kit/values/money'
import { earlierLeft, layOnBills, type Amount, type Bill, type LeftOver } from '../bills/bill'

/** The bills that a receipt is laid on, and what is left over. */
export function useReceiptBills() {
  const bills = ref<Bill[]>([])
  const previous = ref<Amount>(0)
  const excess = ref(0)
  const stillLeft = ref(0)
  const csr = ref(false)

  return reactive({
    bills,
    /** What earlier receipts have left over. */
    previous,
    excess,
    /** What later receipts can use: the excess may go to a fund instead. */
    total: computed(() => sumOf([stillLeft.value, csr.value ? 0 : excess.value])),
    csr,

    /** Takes bills as this amount is laid out on them already. */
    take(read: readonly Bill[], left: LeftOver, amount: Amount = 0) {
      // A contract can have hundreds of lifts on each bill, which nobody changes here.
      bills.value = read.map((bill) => ({ ...bill, lifts: markRaw(bill.lifts) }))
      previous.value = left.previous
      excess.value = Number(left.excess) || 0
      stillLeft.value = earlierLeft(read, amount, left)
    },
    lay(amount: Amount) {
      const laid = layOnBills(amount, bills.value, previous.value)
      laid.bills.forEach(({ allocated_amount, receipt_outstanding }, place) =>
        Object.assign(bills.value[place]!, { allocated_amount, receipt_outstanding }),
      )
      excess.value = laid.excess
      stillLeft.value = laid.earlierLeft
    },
  })
}
export type ReceiptBills = ReturnType<typeof useReceiptBills>

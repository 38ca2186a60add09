import { computed, markRaw, reactive, ref } from 'vue'
import { hundredths, sumOf } from '@/kit/values/money'
import { earlierLeft, allocateToBills, type Amount, type Bill, type LeftOver } from '../bills/bill'

/** Manages the bills to which a receipt is allocated, and the excess. */
export function useReceiptBills() {
  const bills = ref<Bill[]>([])
  const previous = ref<Amount>(0)
  const excess = ref(0)
  const stillLeft = ref(0)
  const csr = ref(false)

  return reactive({
    bills,
    /** The excess of earlier receipts. */
    previous,
    excess,
    /** The excess that later receipts can use. That of this receipt may go to a fund instead. */
    total: computed(() => sumOf([stillLeft.value, csr.value ? 0 : excess.value])),
    csr,
    /** Whether the excess of earlier receipts pays some of the bills. */
    usesEarlier: computed(() => hundredths(previous.value) > hundredths(stillLeft.value)),

    /** Sets the bills. `amount` is the amount of the receipt if it is already allocated to them. */
    take(read: readonly Bill[], left: LeftOver, amount: Amount = 0) {
      // A bill can have hundreds of lifts. They never change here, so they need not be reactive.
      bills.value = read.map((bill) => ({ ...bill, lifts: markRaw(bill.lifts) }))
      previous.value = left.previous
      excess.value = Number(left.excess) || 0
      stillLeft.value = earlierLeft(read, amount, left)
    },
    allocate(amount: Amount) {
      const allocation = allocateToBills(amount, bills.value, previous.value)
      allocation.bills.forEach(({ allocated_amount, receipt_outstanding }, place) =>
        Object.assign(bills.value[place]!, { allocated_amount, receipt_outstanding }),
      )
      excess.value = allocation.excess
      stillLeft.value = allocation.earlierLeft
    },
  })
}
export type ReceiptBills = ReturnType<typeof useReceiptBills>

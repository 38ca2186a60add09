/*
 * Sets out the price columns for lists, aligned at the end; no `format` is given for their values.
 */
import type { Column } from '@/kit/record-rows'

export const PRICE_COLUMNS: Column<object>[] = [
  { text: 'Purchase Price', value: 'purchase_price', align: 'end' },
  { text: 'Selling Price', value: 'selling_price', align: 'end' },
  { text: 'Discount Rate', value: 'discount_rate', align: 'end' },
  { text: 'Discount %', value: 'discount_per', align: 'end' },
]

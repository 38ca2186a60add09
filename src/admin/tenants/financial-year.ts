import { dayjs } from '@/kit/values/dates'

/** The first and the last day of a financial year, both as "DD-MM". */
export interface FinancialYear {
  start: string
  end: string
}

const DAY = 'DD-MM'

/** Returns the financial year that starts on a picked day. It ends with the eleventh month after that. */
export const yearFrom = (picked: string): FinancialYear => ({
  start: dayjs(picked).format(DAY),
  end: dayjs(picked).startOf('month').add(11, 'month').endOf('month').format(DAY),
})

/** Returns the financial year that ends on a picked day. It starts with the month after that. */
export const yearUntil = (picked: string): FinancialYear => ({
  start: dayjs(picked).startOf('month').add(1, 'month').format(DAY),
  end: dayjs(picked).format(DAY),
})

/** Returns a financial year as it is saved: "01-04/31-03". */
export const yearText = ({ start, end }: FinancialYear) => `${start}/${end}`

export function readYear(text: string | null | undefined): FinancialYear {
  const [start = '', end = ''] = (text ?? '').split('/')
  return { start, end }
}

import { dayjs } from '@/kit/values/dates'

/** Both its days as "DD-MM", which come every year. */
export interface FinancialYear {
  start: string
  end: string
}

const DAY = 'DD-MM'

/** The year that begins on a picked day: it ends with the eleventh month after that. */
export const yearFrom = (picked: string): FinancialYear => ({
  start: dayjs(picked).format(DAY),
  end: dayjs(picked).startOf('month').add(11, 'month').endOf('month').format(DAY),
})

/** The year that ends on a picked day: it begins with the month after that. */
export const yearUntil = (picked: string): FinancialYear => ({
  start: dayjs(picked).startOf('month').add(1, 'month').format(DAY),
  end: dayjs(picked).format(DAY),
})

/** As it is stored: "01-04/31-03". */
export const yearText = ({ start, end }: FinancialYear) => `${start}/${end}`

export function readYear(text: string | null | undefined): FinancialYear {
  const [start = '', end = ''] = (text ?? '').split('/')
  return { start, end }
}

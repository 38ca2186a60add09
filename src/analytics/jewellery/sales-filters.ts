import type { Company } from './brands'

export type Period = 'Monthly' | 'Quarterly' | 'Yearly'

/** What is chosen from a list; nothing chosen asks for everything. */
export type Choice = 'customer' | 'salesman' | 'category' | 'month' | 'quarter' | 'year'

export type SalesFilters = { period: Period } & Record<Choice, string[]>

export const noChoices = (): SalesFilters => ({
  period: 'Monthly',
  customer: [],
  salesman: [],
  category: [],
  month: [],
  quarter: [],
  year: [],
})

/** The times that each period offers. */
export const TIMES: Record<Period, readonly Choice[]> = {
  Monthly: ['month', 'year'],
  Quarterly: ['quarter', 'year'],
  Yearly: ['year'],
}

/** The filters as they are sent, with a word in place of what is not chosen. */
export function filterBody(company: Company, filters: SalesFilters) {
  const chosen = (key: Choice, none: string) => (filters[key].length ? [...filters[key]] : none)
  return {
    period: filters.period || 'period',
    customer: chosen('customer', 'No_Customer'),
    salesman: chosen('salesman', 'No_salesman'),
    company,
    category: chosen('category', 'No_category'),
    month: chosen('month', 'No_month'),
    quarter: chosen('quarter', 'No_quarter'),
    year: chosen('year', 'No_year'),
  }
}

export type FilterBody = ReturnType<typeof filterBody>

/** The platinum market is asked for without customers and salesmen. */
export function marketBody({ customer: _, salesman: __, ...body }: FilterBody) {
  return body
}

/** Whether a text looked for stands in one of the first two parts of an entry such as "Aurum House-AUR". */
export const holdsInParts = (entry: string, search: string) =>
  entry
    .split('-')
    .slice(0, 2)
    .some((part) => part.toLowerCase().includes(search.toLowerCase()))

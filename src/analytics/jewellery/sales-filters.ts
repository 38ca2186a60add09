import type { Company } from './brands'

export type Period = 'Monthly' | 'Quarterly' | 'Yearly'

/** A filter with a list of options. If none is chosen, all of them count. */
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

/** The time filters that each period offers. */
export const TIMES: Record<Period, readonly Choice[]> = {
  Monthly: ['month', 'year'],
  Quarterly: ['quarter', 'year'],
  Yearly: ['year'],
}

/** Returns the filters as they are sent. Empty ones are sent as a placeholder. */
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

/** Returns the filters for the platinum market, which has neither customers nor salesmen. */
export function marketBody({ customer: _, salesman: __, ...body }: FilterBody) {
  return body
}

/** Whether one of the first two parts of an entry such as "Aurum House-AUR" contains the text. */
export const holdsInParts = (entry: string, search: string) =>
  entry
    .split('-')
    .slice(0, 2)
    .some((part) => part.toLowerCase().includes(search.toLowerCase()))

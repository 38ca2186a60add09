/*
 * Measures a list of customers from answer to rows, then how long it takes to tick them all.
 */
import type { Measurement } from './measurement'

export const surveyCustomers: Measurement = {
  title: 'The customers who can get a survey',
  sizes: [100, 10_000],
  aim: 3,
  store: ({ insert }, number) =>
    insert('customer', {
      name: `Customer ${number}`,
      email: `customer${number}@example.com`,
      type: 'Customer',
    }),
  // The order matters: ticking uses the page that the first step has opened. It is complete once
  // no checkbox in the body is unticked.
  begin: (page) => async () => ({
    'from answer to rows': await page.timeFromAnswer({
      path: '/customer/survey/1/Customer/Once',
      answer: 'getCustomerbyType?active=true',
      shows: 'tbody:not([aria-hidden]) tr',
    }),
    'to tick them all': await page.timeOf({
      at: 'thead input[type=checkbox]',
      shows: 'tbody:not(:has(input[type=checkbox]:not(:checked)))',
    }),
  }),
}

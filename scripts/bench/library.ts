/*
 * Measures the library of checklist templates: how soon its cards appear, and how soon they change
 * after a search.
 */
import type { Measurement } from './measurement'

export const library: Measurement = {
  title: 'The library of checklist templates',
  sizes: [30, 3000],
  aim: 3,
  byOwner: true,
  // The number in the name gives the search something to tell apart: Template 19 contains a 9,
  // Template 20 does not.
  store: ({ insert }, number) =>
    insert('checklist_template', {
      product_code: 'MIROVANE_CHCK',
      name: `Template ${number}`,
      description: 'Measured',
      template: 'process',
      version: 1,
      approval: true,
      industry_id_mutiple: [7],
    }),
  // The search works on the cards that the first step has loaded.
  begin: (page) => async () => ({
    'from answer to cards': await page.timeFromAnswer({
      path: '/checklist_Template_page',
      answer: 'withoutdomain?',
      shows: '.card-list li',
    }),
    'from key to cards': await page.timeOf({ at: '.search input', text: '9', changes: '.card-list' }),
  }),
}

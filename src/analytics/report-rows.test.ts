/*
 * Checks the bodies built from report rows and from the answers in a form, using plain values and
 * no client.
 */
import { expect, test } from 'vitest'
import { analyticsName, formBody, reportBody } from './report-rows'

test('sends report rows with the name of the entity and the id that the analytics service uses', () => {
  const name = analyticsName('Demo', 'Head Office')
  expect(name).toBe('Demo_head_office')
  const report = { data: [{ tkt_id: 'T-9' }], count: [{ count: 1, max_date: '2027-01-02' }] }
  expect(reportBody('Tickets', 4, report, name)).toEqual({
    dataset: report.data,
    sub_domain: name,
    flag: 'Tickets',
    table_name: 'tkt_dataset_sync',
    count: 1,
    max_date: '2027-01-02',
    id: 'T-9',
  })
  // The id of a walk-in is made from the argument, so it needs no rows. A visit passes its number
  // on unchanged, and only a ticket takes its id from the first row.
  expect(reportBody('Walkin', 57, { ...report, data: [] }, name)).toMatchObject({ dataset: [], id: 'W-57' })
  expect(reportBody('Visit', 57, report, name).id).toBe(57)
})

test('turns the answers in a form into columns named after the questions', () => {
  const form = {
    id: 3,
    form_name: 'Daily Check',
    form_question: [
      { question_id: 1, question: 'Total Amount' },
      { question_id: 2, question: '__proto__' },
    ],
    completed_form_data: [
      {
        1: 12.5,
        2: 'own',
        9: 'of no question',
        updated_by: 7,
        updated_at: '2027-01-02',
        updated_time: '09:00',
      },
      { 9: 'of no question', updated_by: 7 },
    ],
  }
  const body = formBody(form, 'demo_hq', 'a@b.c')
  // The second set of answers belongs to no known question and is left out, so one row remains.
  expect(body).toMatchObject({ table_name: 'Daily_Check', count: 1 })
  // Comparing the text also covers the order of the columns and shows that "__proto__" is an
  // ordinary column of the row.
  expect(JSON.stringify(body.dataset)).toBe(
    '[{"Total_Amount":12.5,"__proto__":"own","count":1,"form_id":3,"updated_by":7,"updated_at":"2027-01-02","updated_time":"09:00"}]',
  )
  // The definitions are derived from the first remaining row.
  expect(body.column_dataset.definition.Total_Amount).toEqual({
    data_type: 'integer',
    original: 'Total_Amount',
    business_name: 'Total_Amount',
  })
})

/*
 * Measures how long lists and one form take to open as their table grows from 100 to 10,000
 * records. In each measurement, `store` inserts one numbered record and `begin` returns the
 * function that opens the page once per run. The numbers continue from one size to the next, so
 * the first 100 records are part of the 10,000. The timing is left to `page.open`, which is told
 * where to start, what to click and what to search or wait for.
 */
import type { Measurement } from './measurement'

/**
 * A hundred times as many records may take at most three times as long: 40 ms with 100 records
 * allows 120 ms with 10,000.
 */
const grown = { sizes: [100, 10_000], aim: 3, runs: 3 } as const

/** Returns a list that the menu opens. The search finds a full page of records in any case. */
const list = (path: string, from: string) => ({ from, click: `nav a[href="${path}"]`, search: '7' })

/**
 * Shared by the two measurements of employees. The number keeps `empno`, `refno` and `email`
 * distinct.
 */
const people: Pick<Measurement, 'store'> = {
  store: ({ insert }, number) =>
    insert('employee', {
      empno: `B${number}`,
      name: `Person ${number}`,
      email: `person${number}@example.com`,
      refno: `B${number}`,
      department_id: 1,
      designation_id: 1,
      reporting_to: 1,
    }),
}

export const employees: Measurement = {
  title: 'Employees',
  ...grown,
  ...people,
  // The second path is the page to start from. It differs from the list, so that the click really
  // changes the page.
  begin: (page) => () => page.open(list('/employee', '/role')),
}

export const employeeForm: Measurement = {
  title: 'The form of an employee, by colleagues',
  ...grown,
  ...people,
  begin: (page) => () =>
    page.open({
      from: '/employee',
      click: 'tbody a[href^="/employee_mstr/edit/"]',
      shows: 'main form [data-tab] input',
    }),
}

export const regions: Measurement = {
  title: 'Regions',
  ...grown,
  store: ({ insert }, number) => insert('region', { name: `Region ${number}` }),
  begin: (page) => () => page.open(list('/region', '/branch')),
}

export const tickets: Measurement = {
  title: 'Tickets',
  ...grown,
  store: ({ insert }, number) =>
    insert('tickets', {
      tkt_id: `B${number}`,
      service_id: 1,
      service_category_id: 1,
      raised_by: 1,
      raised_date: new Date().toISOString().slice(0, 10),
      ticket_status: 'Assigned',
      assigned_to: [1],
    }),
  begin: (page) => () => page.open(list('/ticket', '/meetings')),
}

export const quotations: Measurement = {
  title: 'Quotations',
  ...grown,
  store({ insert }, number) {
    // The quotation comes first, because its payment schedule refers to the id that this returns.
    const id = insert('quotation_details', {
      quotation_no: `KRV/B/2026/${number}`,
      customer_id: 1,
      lift_ids: [1, 2],
      version: 1,
      status: 'Quotation Approved',
    })
    insert('payment_schedule', { quotation_detail_id: id, total_value_with_tax: number, version: 1 })
  },
  begin: (page) => () => page.open(list('/Quotation', '/lift')),
}

export const contracts: Measurement = {
  title: 'Contracts',
  ...grown,
  store: ({ insert }, number) =>
    insert('contract_details', {
      contract_no: `CN-B${number}`,
      customer_id: 1,
      lift_ids: [1, 2],
      version: 1,
      status: 'Contract Approved',
    }),
  begin: (page) => () => page.open(list('/Contract', '/lift')),
}

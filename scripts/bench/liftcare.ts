/*
 * Measures lift maintenance screens: a day's tickets, a column filter, a contract and a receipt.
 * The first two store one record per number, and their runs open the page again. The contract and
 * the receipt need records that refer to each other, so `begin` adds a complete set for its size
 * before it returns the function for the runs.
 */
import { addDays, addMonths } from '../../src/liftcare/schedules/days'
import type { BenchPage } from './bench-page'
import type { Measurement } from './measurement'
import { numbers } from './numbers'

export const ticketWork: Measurement = {
  title: 'The ticket work of one day',
  sizes: [50, 5000],
  aim: 3,
  runs: 9,
  store({ insert }, number) {
    const ticket_no = `B-${number}`
    // The allocation needs this id, and it repeats the ticket's code as its number.
    const ticket_id = insert('ticket_detail', { ticket_code: ticket_no, lift_id: 1, status: 'Assigned' })
    insert('fms_ticket_detail_allocation', { ticket_no, ticket_id, assigned_to: 1, status: 'Assigned' })
  },
  begin: (page) => async () => ({
    'from answer to cards': await page.timeFromAnswer({
      path: '/ticket_work',
      answer: 'get_tickets_count/',
      shows: '.card-list li',
    }),
    'from key to cards': await page.timeOf({ at: '.search input', text: '9', changes: '.card-list' }),
  }),
}

const FIELD = '.v-menu form input'
const ALL = '.v-overlay header [role=checkbox]'

export const columnFilter: Measurement = {
  title: "A column's filter, by its entries",
  sizes: [200, 20_000],
  aim: 3,
  // The full stop ends the number, so a search for "tower 150." finds that building but not Tower
  // 1500.
  store: ({ insert }, number) =>
    insert('building', { buildingname: `Tower ${number}.`, building_code: `T${number}`, customer_id: 1 }),
  begin: (page) => async () => {
    // Loads the page again, so that each run starts with a closed and empty filter.
    await page.goTo('/lift')
    await page.page.getByRole('button', { name: 'Filter Building Name' }).click()
    // A set size of 1 means that the search has left a single entry. The sizes must therefore
    // exceed 150, or there is no such building.
    const found = '[role=option][aria-setsize="1"]'
    return {
      'to open': await page.timeOf({ at: FIELD, shows: '[role=option]' }),
      'from key to entry': await page.timeOf({ at: FIELD, text: 'tower 150.', shows: found }),
      'to choose all': await page.timeOf({ at: ALL, shows: `${ALL}[aria-checked=true]` }),
    }
  },
}

/**
 * Returns the ids of the new lifts. Callers put the size into the code, so lifts of different
 * sizes have different codes.
 */
const addLifts = ({ insert }: BenchPage, count: number, code: string) =>
  numbers(count).map((place) => insert('lift', { lift_code: `${code}-${place}`, customer_id: 1 }))

/**
 * Used for the periods, the payments and the price alike, so that they agree.
 */
const YEARS = 3

export const contract: Measurement = {
  title: 'A contract over three years, by its lifts',
  sizes: [30, 300],
  aim: 10,
  runs: 3,
  /** Adds a contract that is paid monthly. */
  begin(page, size) {
    const lift_ids = addLifts(page, size, `B-${size}`)
    const contract_detail_id = page.insert('contract_details', {
      customer_id: 1,
      lift_ids,
      version: 1,
      status: 'Contract Incomplete',
      contract_no: `CN-B-${size}`,
    })
    // Periods and the payment schedule belong to a contract by its id together with its version.
    const owner = { contract_detail_id, version: 1 }
    // The price covers all lifts and years: 30 lifts over 3 years at 12,000 make 1,080,000.
    const contract_payment_schedule_id = page.insert('contract_payment_schedule', {
      ...owner,
      payment_frequency: 'Monthly',
      year_type: 'moving',
      basic_value: size * YEARS * 12_000,
    })
    const start = '2026-04-01'
    for (const lift_id of lift_ids) {
      for (const year of numbers(YEARS)) {
        const first = addMonths(start, 12 * year)
        page.insert('contract_amc_period', {
          ...owner,
          lift_id,
          renewal_type_id: 1,
          total_month: 12,
          basic_value: 12_000,
          per_month: 1000,
          amc_start_date: first,
          start_date: first,
          end_date: addMonths(first, 12),
        })
      }
      // Each lift gets 36 payments of 1000 before tax, which add up to its three periods of
      // 12,000. With 300 lifts these are 10,800 records.
      for (const month of numbers(12 * YEARS))
        page.insert('contract_payment_details', {
          contract_payment_schedule_id,
          lift_id,
          payment_date: addMonths(start, month),
          basic_value: 1000,
          tax_amount: 180,
          total_value: 1180,
        })
    }
    const shown = { answer: 'contract_details_edit', shows: '.span-table .record' }
    // Runs only read the contract, so they can open the same one again and again.
    return async () => ({
      'from answer to lifts': await page.timeFromAnswer({
        path: `/Contract/Edit/${contract_detail_id}`,
        ...shown,
      }),
    })
  },
}

/**
 * Stays the same for both sizes, so only the number of bills makes a difference.
 */
const LIFTS = 40

export const receipt: Measurement = {
  title: 'A receipt for a contract, by open bills',
  sizes: [10, 500],
  aim: 3,
  async begin(page, size) {
    const lift_ids = addLifts(page, LIFTS, `R-${size}`)
    const contract_detail_id = page.insert('contract_details', {
      customer_id: 1,
      lift_ids,
      version: 1,
      status: 'Contract Approved',
      contract_no: `CN-R-${size}`,
    })
    const owner = { contract_detail_id, version: 1 }
    const contract_payment_schedule_id = page.insert('contract_payment_schedule', {
      ...owner,
      payment_frequency: 'Monthly',
    })
    for (const place of numbers(size)) {
      // Gives each bill a day of its own: place 31 falls on 1 February 2024.
      const payment_date = addDays('2024-01-01', place)
      // The total of a bill equals the sum of its lines below: 40 lifts at 118 make 4720.
      page.insert('contract_consolidate_payment', { ...owner, payment_date, total_amount: LIFTS * 118 })
      for (const lift_id of lift_ids)
        page.insert('contract_payment_details', {
          contract_payment_schedule_id,
          lift_id,
          payment_date,
          basic_value: 100,
          tax_amount: 18,
          total_value: 118,
        })
    }
    // Opened once, outside the measured time. All runs type into this same page.
    await page.goTo(`/receipt/add?cont_id=${contract_detail_id}`)
    const amount = 'main input[inputmode=decimal]'
    // Each run enters another amount, such as 1003 in run 3. With the same amount the table might
    // not change, and the wait for a change would be in vain.
    return async (run) => ({
      'from key to shares': await page.timeOf({
        at: amount,
        text: String(1000 + run),
        changes: 'main table',
      }),
    })
  },
}

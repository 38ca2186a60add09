/*
 * Makes up financial statements by calculating a small business month by month and writing each
 * month's figures as columns of statement lines. For each company and kind of figure, one
 * calculator carries stock, earnings, loan and plant forward, so months and years must be run in
 * order. The amounts are then matched by name with the lines of the statement, so the names in
 * both places have to agree.
 */
import type { Records } from '../../engine/records'
import { adder, idsOf } from '../rows'

/**
 * Position 0 is April, and the seasons, the dividend and the columns all count from there.
 */
const MONTHS = 'apr may jun jul aug sep oct nov dec jan feb mar'.split(' ')

/** The lines of every statement: section, group and particulars. */
const LINES = `
  0 | | Revenue from Products, Revenue from Services, Other Services
  1 | COGS | Opening Stock, Purchases, Closing Stock, Total
  1 | Direct Expenses | Direct Expenses
  1 | Indirect expenses | Man Power, Admin Expenses, Marketing Expenses, Finance Expenses, Other Expenses, Indirect Total
  1 | Depreciation | Depreciation
  1 | Taxes | Taxes
  1 | Dividend | Dividend
  2 | | Fixed Assets, Investments, Particular Total
  2 | Current Assets | Bank, Cash, Linked To Debtors, Inventory, Advances, Other current assets, Current Assets Total
  3 | | Promoter Funds, Retained Earnings, Secured Loans, Unsecured Loans
  3 | Current liabilities | Overdraft, Payables, Provision, Other current liabilities, Liabilities Total
`
/**
 * The section number of a line is the index here. Section 0 has no groups and so no field.
 */
const GROUP_FIELDS = ['', 'expense', 'assets', 'liabilities']

type Amounts = Record<string, number>

const sum = (amounts: Amounts) => Object.values(amounts).reduce((total, amount) => total + amount, 0)

/** Adds budgets and actual figures of two companies for this and last year. Actual figures end this month. */
export function seedStatements(records: Records) {
  const { now } = records
  const begins = now.getFullYear() - (now.getMonth() < 3 ? 1 : 0)
  // Counts the months begun, including the current one: April gives 1 and March 12.
  const begun = ((now.getMonth() + 9) % 12) + 1
  const [division] = idsOf(records, 'division')
  const [accountant] = records.where('users', { email: 'asha@acme.co' })

  for (const [company, size] of [
    ['North Plant', 1],
    ['South Plant', 0.6],
  ] as const) {
    for (const kind of ['budget', 'actual']) {
      // Created outside the loop over the years, so that this year opens with the balances that
      // last year closed with.
      const trade = trading(size, kind === 'actual' ? 0.06 : 0)
      for (const year of [begins - 1, begins]) {
        const months = MONTHS.map((_, place) => trade(place))
        const isWrong = kind === 'budget' && company === 'South Plant' && year === begins
        // Payables rise after the bank balance was worked out, so August and January of this
        // budget are out of balance by 100,000. The header is flagged for it.
        if (isWrong) for (const place of [4, 9]) months[place]!.Payables! += 100_000
        if (kind === 'actual' && year === begins) months.splice(begun)
        const header = {
          company,
          fin_year: `${year}-${String(year + 1).slice(-2)}`,
          name_id: division,
          flag: isWrong ? 1 : null,
        }
        const { id } = records.insert(kind, { ...header, created_by: accountant?.id })
        adder(records)(`${kind}_entry`, rows(months, { ...header, type: id }))
      }
    }
  }
}

/** Returns a function that calculates one month after the other: income, expenses and balances. */
function trading(size: number, swing: number) {
  let stock = 900_000 * size
  let earnings = 2_000_000 * size
  let loan = 5_000_000 * size
  let plant = 17_000_000 * size

  return (place: number): Amounts => {
    // Budgets have no swing. In July, at place 3, the season is 1.04, and actual figures with a
    // swing of 0.06 use 0.98.
    const season = 1 + 0.04 * ((place * 5) % 7) + swing * ((place % 3) - 1)
    const of = (amount: number) => Math.round((amount * size * season) / 100) * 100
    const fixed = (amount: number) => amount * size

    const income = {
      'Revenue from Products': of(4_200_000),
      'Revenue from Services': of(1_500_000),
      'Other Services': fixed(120_000),
    }
    const closing = of(900_000)
    const expense = {
      Purchases: of(1_900_000),
      'Direct Expenses': of(300_000),
      'Man Power': fixed(1_900_000),
      'Admin Expenses': fixed(150_000),
      'Marketing Expenses': of(90_000),
      'Finance Expenses': fixed(40_000),
      'Other Expenses': fixed(30_000),
      Depreciation: fixed(60_000),
    }
    // A quarter of the profit, where the opening stock counts as a cost and the closing stock as a
    // gain. The first budget month of the larger company earns 1,350,000 and pays 337,500.
    const Taxes = Math.round((sum(income) - sum(expense) - stock + closing) / 4)
    const Dividend = place === 11 ? fixed(12_000_000) : 0
    earnings += sum(income) - sum(expense) - stock + closing - Taxes - Dividend
    loan -= fixed(50_000)
    // Plant is bought in October, and depreciation lowers its value every month.
    plant += (place === 6 ? fixed(1_200_000) : 0) - expense.Depreciation

    const liabilities = {
      'Promoter Funds': fixed(14_000_000),
      'Retained Earnings': earnings,
      'Secured Loans': loan,
      'Unsecured Loans': fixed(800_000),
      Payables: of(3_800_000),
      Provision: Taxes,
      'Other current liabilities': fixed(150_000),
    }
    const assets = {
      'Fixed Assets': plant,
      Investments: fixed(1_500_000),
      Cash: fixed(50_000),
      'Linked To Debtors': of(4_600_000),
      Inventory: closing,
      Advances: fixed(200_000),
      'Other current assets': fixed(100_000),
    }
    // The bank balance is whatever makes assets equal liabilities, so it has to be calculated
    // after all other balances.
    const Bank = sum(liabilities) - sum(assets)
    const opening = { 'Opening Stock': stock, 'Closing Stock': closing }
    // Must come after the opening stock, taxes and earnings have used the old value.
    stock = closing
    return { ...income, ...opening, ...expense, Taxes, Dividend, ...assets, Bank, ...liabilities }
  }
}

function rows(months: Amounts[], header: object) {
  // Serial numbers run on within a section, across its groups.
  const places = [0, 0, 0, 0]
  return LINES.trim()
    .split('\n')
    .flatMap((line) => {
      const [section = '', group = '', particulars = ''] = line.split('|').map((part) => part.trim())
      const flag = Number(section)
      return particulars.split(', ').map((particular) => {
        // Particulars that are not calculated, such as the totals, count as 0 and are stored as
        // null, like the months cut off above.
        const amounts = months.map((month) => month[particular] ?? 0)
        return {
          ...header,
          ...(flag ? { [GROUP_FIELDS[flag]!]: group } : {}),
          flag,
          particular,
          sno: ++places[flag]!,
          ...Object.fromEntries(
            MONTHS.map((month, place) => [month, amounts[place] ? String(amounts[place]) : null]),
          ),
          total: amounts.reduce((total, amount) => total + amount, 0) || null,
        }
      })
    })
}

import { mdiCheckDecagramOutline, mdiFilePdfBox, mdiReceiptTextPlusOutline } from '@mdi/js'
import { fixtwo_Values_amt } from '@/kit/values/amounts'
import { screen_auth } from '@/frame/session/rights'
import { session } from '@/frame/session/session'
import type { Question } from '@/kit/lists/filtered-list'
import { pageOf, type Column } from '@/kit/lists/record-rows'
import { listOf } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { changeShared } from '@/kit/requests/shared-record'
import { readTimeStamp, shownDate, today } from '@/kit/values/dates'
import { sameId, type Id } from '@/kit/values/ids'
import {
  askByAddress,
  lookup,
  readListed,
  type PageButton,
  type ScopedFilter,
  type ScopedList,
  type ScopedQuestion,
} from '../lists/scoped-list'
import { keptRows } from '../lists/kept-rows'
import { periodText, type BillEntries, type Due } from './bill'

/** A bill as it is used in the lists and in its review. */
export interface ListedBill extends BillEntries {
  id: number
  billing_no: string
  contract_no: string
  customername: string
  customer_id: Id
  payment_frequency: string | null
  payment_term_id: Id | null
  period_from: string | null
  period_to: string | null
  base_value: string | number
  tax_value: string | number
  total: string | number
  /** The server may leave it out. */
  bill_date?: string | null
  status: 'created' | 'approved' | 'rejected'
}

const amount = (text: string, value: string) =>
  ({ text, value, align: 'end', format: fixtwo_Values_amt }) as const

const customers: ScopedFilter = {
  column: 'customername',
  label: 'Customer Name',
  key: 'customername',
  offers: lookup('cust_name_dataset', 'customer_dtl', 'customername'),
}
const contracts: ScopedFilter = {
  column: 'contract_no',
  label: 'Contract No',
  key: 'contract_no',
  offers: lookup('contract_no_dataset', 'contract_details', 'contract_no'),
}
const numbers: ScopedFilter = {
  column: 'billing_no',
  label: 'Billing No',
  key: 'billing_no',
  offers: lookup('billing_no_dataset', 'billing_details', 'billing_no'),
}

const text = 'text_search_query'
const openDues = { ask: askByAddress('billing_detail'), text, filters: [customers, contracts] }
const allBills = { ask: askByAddress('billing_detailsAll'), text, filters: [customers, contracts, numbers] }

/** Loads the current list of dates that can be billed. */
export const readDues = (words: Record<string, unknown>) => readListed<Due>(openDues, words)
export const readBills = (words: Record<string, unknown>) => readListed<ListedBill>(allBills, words)

/** Runs `write` with the current state of a bill, unless someone has already decided on it. */
export const whileUndecided = <Answer>(held: ListedBill, write: (now: ListedBill) => Promise<Answer>) =>
  changeShared({
    held,
    look: async () => (await readBills({ billing_no: [held.id] })).find(({ id }) => sameId(id, held.id)),
    obstacle: ({ status }) => status !== 'created' && 'This bill has already been decided on.',
    write,
  })

/** How many dates are loaded at once, so that those that are due can come first. */
const MOST_DUES = 5000

/**
 * Returns what loads the dates to bill: first those that are due by today, each part in the server's order.
 */
function askDues(): ScopedList<Due>['ask'] {
  const { ask } = openDues
  /** The filters of the last search that found too many dates. */
  let crowded: string | undefined
  const readAll = keptRows(async (question) => {
    const words = JSON.stringify(question.words)
    if (words === crowded) return undefined
    const size = 1000
    const readPage = (page: number) => ask<Due>({ ...question, page, size, whole: false })
    const answer = await readPage(1)
    const first = listOf<Due>(answer)
    const count = answer.data.count ?? (first.length < size ? first.length : Infinity)
    if (count > MOST_DUES) {
      crowded = words
      return undefined
    }
    // The server may send fewer rows at once than requested.
    const isCut = first.length < Math.min(size, count)
    const others = Array.from({ length: Math.ceil(count / size) - 1 }, (_, index) => index + 2)
    const answers = isCut
      ? [await ask<Due>({ ...question, whole: true })]
      : [answer, ...(await Promise.all(others.map(readPage)))]
    const rows = answers.flatMap((one) => listOf<Due>(one))
    const isDue = ({ schedule_bill_date: day }: Due) => !readTimeStamp(day)?.isAfter(today())
    return [...rows.filter(isDue), ...rows.filter((due) => !isDue(due))]
  })
  return async (question) => {
    const rows = await readAll(question)
    if (!rows) return ask<Due>(question)
    return { data: { data: question.whole ? rows : pageOf(rows, question), count: rows.length } }
  }
}

/** Returns the list of contract dates that can be billed. */
export const dues = (raise: (due: Due) => void): ScopedList<Due> => ({
  name: 'Bills to raise',
  ...openDues,
  ask: askDues(),
  columns: [
    { text: 'S.No', value: 'sno' },
    { text: 'Contract No', value: 'contract_no', lead: true },
    { text: 'Customer Name', value: 'customername' },
    { text: 'Schedule Bill Date', value: 'schedule_bill_date', format: shownDate },
    { text: 'No of Lifts', value: 'lift_count', align: 'end' },
    amount('Basic Amount', 'basic_amount'),
    amount('GST', 'gst'),
    amount('Total Amount', 'total_amount'),
    amount('Receipt Amount', 'receipt_amount'),
    { text: 'Action', value: 'actions' },
  ],
  buttons: [
    {
      name: 'Raise Bill',
      icon: mdiReceiptTextPlusOutline,
      color: 'primary',
      press: raise,
      right: mayRaise(),
    },
  ],
})
export const mayRaise = () => screen_auth('SCN_FMS_BILLING', 'add_screen')

const columns: Column<ListedBill>[] = [
  { text: 'S.No', value: 'sno' },
  { text: 'Billing No', value: 'billing_no', lead: true },
  { text: 'Contract No', value: 'contract_no' },
  { text: 'Customer Name', value: 'customername' },
  { text: 'Period', value: 'period_from', format: (_, bill) => periodText(bill) },
  amount('Basic Amount', 'base_value'),
  amount('GST', 'tax_value'),
  amount('Total Amount', 'total'),
  { text: 'Action', value: 'actions' },
]

/** Counts the bills if the server sends no total. After a full page, one more bill is assumed. */
const countSoFar = ({ page, size, whole }: Question, answered: number) =>
  whole ? answered : answered < size ? (page - 1) * size + answered : page * size + 1

/**
 * The token of the session in which the server has also sent bills in other states. Once one list has found
 * out, all lists use this.
 */
let mixedIn: string | undefined
const holdsOthers = () => mixedIn === session.text('TOKEN')
const noteOthers = () => (mixedIn = session.text('TOKEN'))

/**
 * Returns the list of bills in one state. If the server sends others too, all are loaded and filtered here.
 */
function inState(
  name: string,
  status: ListedBill['status'],
  buttons: PageButton<ListedBill>[] = [],
): ScopedList<ListedBill> {
  const readIn = (state: ListedBill['status']) =>
    askByAddress('billing_detailsAll', { status: state })<ListedBill>
  const read = readIn(status)
  const isInState = (bill: ListedBill) => bill.status === status
  let isChecked = false

  /** Requests a different state as a check: a page may contain only bills in this state by chance. */
  async function checkChance(question: ScopedQuestion) {
    if (isChecked) return
    isChecked = true
    const answer = await readIn(status === 'created' ? 'approved' : 'created')(question)
    if (hasAll || !listOf<ListedBill>(answer).some(isInState)) return
    noteOthers()
    question.readAgain?.()
  }

  let hasAll = false
  const readAll = keptRows(async (question) => {
    hasAll = true
    return listOf<ListedBill>(await read({ ...question, whole: true })).filter(isInState)
  })

  async function ask(question: ScopedQuestion): ReturnType<typeof read> {
    if (!holdsOthers()) {
      const answer = await read(question)
      const bills = listOf<ListedBill>(answer)
      const count = answer.data.count ?? countSoFar(question, bills.length)
      if (!bills.every(isInState)) noteOthers()
      if (!holdsOthers()) {
        const isPart = bills.length > 0 && bills.length < count
        if (isPart) checkChance(question).catch((error: unknown) => logFailure(name, error))
        return { data: { data: bills, count } }
      }
    }
    const bills = await readAll(question)
    return { data: { data: question.whole ? bills : pageOf(bills, question), count: bills.length } }
  }
  return { name, ...allBills, columns, optional: ['period_from'], buttons, ask }
}

export const pendingBills = () => ({ ...inState('Pending bills', 'created'), numbersGoOn: true })

export const raisedBills = (review: (bill: ListedBill) => void) =>
  inState('Raised bills', 'created', [
    { name: 'Review', icon: mdiCheckDecagramOutline, color: 'primary', press: review },
  ])

export const approvedBills = (print: (bill: ListedBill) => void) =>
  inState('Bills', 'approved', [{ name: 'Print', icon: mdiFilePdfBox, page: 'bill_print', press: print }])

export const rejectedBills = () => inState('Rejected bills', 'rejected')

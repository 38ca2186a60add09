import { $api } from '@/frame/requests/http'
import { listOf, rowsOrNone } from '@/kit/requests/list-of'
import { foundOrNone } from '@/kit/requests/rejections'
import { sameId, type Id } from '@/kit/values/ids'
import { addDays } from './days'
import { agreedTaxRate, numberOf } from './figures'
import type {
  ConsolidatedInstalment,
  Instalment,
  LiftEntry,
  Period,
  RenewalType,
  Typed,
  Visit,
} from './lift-entry'
import type { PaymentChoice, PaymentFrequency } from './payments'
import { spanOf, yearsOf } from './periods'
import { withTerms, type TermGroup } from './terms'
import { visitsOfPolicy, withOwnDays, withVisitsInSpan, type LiftPolicy } from './visits'

/** The lists to which the rows of quotations and contracts refer by id. */
export interface AgreementLists {
  paymentTerms: { id: number; term: string }[]
  taxes: { id: number; taxper: Typed }[]
  renewalTypes: RenewalType[]
  /** Inactive entries, to which older records still refer. */
  former?: Pick<AgreementLists, 'paymentTerms' | 'renewalTypes'>
}

export async function readAgreementLists(): Promise<AgreementLists> {
  const readActive = async <Row>(table: string) => listOf<Row>(await $api.get(`${table}?active=true`))
  const readFormer = <Row>(table: string) => rowsOrNone<Row>($api.get(`${table}?active=false`))
  type Term = AgreementLists['paymentTerms'][number]
  const [paymentTerms, taxes, renewalTypes, formerTerms, formerTypes] = await Promise.all([
    readActive<Term>('payment_term_mstr'),
    readActive<AgreementLists['taxes'][number]>('tax_mstr'),
    readActive<RenewalType>('renewal_type_mstr'),
    readFormer<Term>('payment_term_mstr'),
    readFormer<RenewalType>('renewal_type_mstr'),
  ])
  return {
    paymentTerms,
    taxes,
    renewalTypes,
    former: { paymentTerms: formerTerms, renewalTypes: formerTypes },
  }
}

/** The customer as shown at the top of quotations and contracts. */
export interface AgreementCustomer {
  cust_code: string | null
  customername: string | null
  clitype: string | null
  branch: string | null
}

interface StoredLift {
  id: number
  lift_code: string | null
  policy_name: string | null
  building_name: string | null
  block_name: string | null
  lift_make_name: string | null
  route_no: string | null
  sales_tcv: Typed
  lift_status?: string | null
  contract_id: number | null
  contract_no: string | null
  accured?: Typed
  inadvance?: Typed
  merged_date?: string | null
}

interface StoredPeriod extends Omit<Period, 'renewal_type_id' | 'end_date1'> {
  lift_id: number
  renewal_type_id: number | null
  previous_per_month: Typed
}

interface StoredTerms {
  payment_start_date: string | null
  payment_end_date: string | null
  payment_frequency: PaymentFrequency | null
  payment_term_id: number | null
  tax_id: number | null
  year_type: 'moving' | 'fin' | null
  basic_value: Typed
  total_value_with_tax: Typed
  credit_days: Typed
  /** Only contracts have these. */
  cust_agreement_no?: string | null
  work_order_no?: string | null
}

/** A saved quotation or contract as the server sends it. */
export interface StoredAgreement<Head> {
  data: Head
  terms: TermGroup[] | null
  lift_dataset: StoredLift[]
  amc_period: StoredPeriod[]
  payment_details: (Omit<Instalment, 'sno' | 'basic_value' | 'tax_amount' | 'total_value'> &
    Record<'basic_value' | 'tax_amount' | 'total_value', Typed>)[]
  consolidate_payment: (Record<'basic_value' | 'tax_amount' | 'total_amount', Typed> & {
    id?: number
    payment_date: string
    receipt_amt?: Typed
  })[]
  payment_schedule: StoredTerms | null
}

/** The visits of each lift. The responses for quotations and contracts use different names for them. */
export type StoredVisits = { id: number; visit_schedule: Omit<Visit, 'policy_name' | 'frequency_dates'>[] }[]

const DRAFTS = ['Quotation Incomplete', 'Contract Incomplete']

/**
 * Returns the rows of a saved record; null from the server means that there are none. A missing list means
 * the same only in a draft, which may have been left before any rows were entered.
 */
export function rowsIn(answer: StoredAgreement<{ status: string }>, visits: StoredVisits) {
  const isDraft = DRAFTS.includes(answer.data.status)
  const rowsOf = <Row>(rows: Row[]): Row[] => (rows === null || (isDraft && rows === undefined) ? [] : rows)
  return {
    amc_period: rowsOf(answer.amc_period),
    payment_details: rowsOf(answer.payment_details),
    consolidate_payment: rowsOf(answer.consolidate_payment),
    visits: rowsOf(visits)?.map((lift) => ({ ...lift, visit_schedule: rowsOf(lift.visit_schedule) })),
  }
}

/** The saved payment schedule: the customer's choices, its dates and its totals. */
export interface AgreedPayment extends PaymentChoice {
  credit_days: number
  payment_start_date: string | null
  payment_end_date: string | null
  total_basic_value: number
  total_value_with_tax: number
}

/** Returns the customer's references to a contract, as far as they are filled in. */
export const referencesIn = (stored: Partial<StoredTerms> | null | undefined) =>
  (
    [
      ['Customer Agreement Name', stored?.cust_agreement_no],
      ['Work Order No', stored?.work_order_no],
    ] as const
  ).flatMap(([label, text]) => (text ? [[label, text] as [string, string]] : []))

/** A saved quotation or contract, in the form in which pages show it and calculate with it. */
export interface LoadedAgreement<Head> {
  record: Head
  terms: TermGroup[]
  lifts: LiftEntry[]
  payment: AgreedPayment
  /** The customer's references to a contract, with their labels. */
  references: [label: string, text: string][]
  consolidated: ConsolidatedInstalment[]
}

const amount = (value: Typed) => numberOf(value).toFixed(2)

/**
 * Returns the list entry with this id. An entry no longer in use keeps its id and gets the `former` values.
 */
const entryOf = <Entry extends { id: number }>(list: Entry[], id: Id | null, former: Omit<Entry, 'id'>) =>
  id === null ? null : (list.find((entry) => sameId(entry.id, id)) ?? ({ id, ...former } as Entry))

function periodOf({ lift_id: _, previous_per_month: __, ...stored }: StoredPeriod, lists: AgreementLists) {
  const { end_date } = stored
  return {
    ...stored,
    renewal_type_id: entryOf(
      [...lists.renewalTypes, ...(lists.former?.renewalTypes ?? [])],
      stored.renewal_type_id,
      { renewaltype: '' },
    ),
    no_of_years: yearsOf(stored),
    // A period without a paid month ends on the day on which the next one begins.
    end_date1: end_date && stored.total_month > 0 ? addDays(end_date, 1) : end_date,
  }
}

function paymentOf(
  stored: StoredTerms | null,
  { paymentTerms, taxes, former }: AgreementLists,
): AgreedPayment {
  const terms = [...paymentTerms, ...(former?.paymentTerms ?? [])]
  const [basic, total] = [numberOf(stored?.basic_value), numberOf(stored?.total_value_with_tax)]
  return {
    payment_frequency: stored?.payment_frequency ?? null,
    payment_term_id: entryOf(terms, stored?.payment_term_id ?? null, { term: '' }),
    tax_mstr_id: entryOf(taxes, stored?.tax_id ?? null, { taxper: agreedTaxRate(basic, total) }),
    paymentYrRadio: stored?.year_type ?? 'moving',
    credit_days: numberOf(stored?.credit_days),
    payment_start_date: stored?.payment_start_date ?? null,
    payment_end_date: stored?.payment_end_date ?? null,
    total_basic_value: basic,
    total_value_with_tax: total,
  }
}

/** Groups rows by lift, because there can be thousands. Returns a function that finds the rows of a lift. */
function byLift<Row extends { lift_id: number }>(rows: readonly Row[]) {
  const lifts = new Map<string, Row[]>()
  for (const row of rows) {
    const own = lifts.get(String(row.lift_id))
    if (own) own.push(row)
    else lifts.set(String(row.lift_id), [row])
  }
  return (lift: Id) => lifts.get(String(lift)) ?? []
}

/** Sorts rows by the first of the given dates, then by the next. Rows without a date come last. */
const inOrder = <Row extends object>(rows: readonly Row[], ...days: (keyof Row)[]) => {
  const placeOf = (row: Row) => days.map((day) => row[day] || '~').join()
  return [...rows].sort(
    (one, other) => Number(placeOf(one) > placeOf(other)) - Number(placeOf(one) < placeOf(other)),
  )
}

function liftsOf(
  { lift_dataset, amc_period, payment_details }: StoredAgreement<unknown>,
  visits: StoredVisits,
  lists: AgreementLists,
): LiftEntry[] {
  const periodsOf = byLift(inOrder(amc_period, 'amc_start_date', 'end_date'))
  const paymentsOf = byLift(inOrder(payment_details, 'payment_date', 'due_date'))
  return lift_dataset.map((stored) => {
    const periods = periodsOf(stored.id)
    const amc_dataset = periods.map((period) => periodOf(period, lists))
    const policy_name = stored.policy_name ?? '-'
    const own = visits.find(({ id }) => sameId(id, stored.id))?.visit_schedule ?? []
    return {
      lift_id: stored.id,
      lift_code: stored.lift_code ?? '-',
      policy_name,
      building_name: stored.building_name ?? '-',
      block: stored.block_name ?? '-',
      lift_make: stored.lift_make_name ?? '-',
      route_no: stored.route_no ?? '-',
      sales_tcv: stored.sales_tcv ?? '-',
      lift_status: stored.lift_status ?? '-',
      contract_no: stored.contract_no ?? '-',
      contract_id: stored.contract_id,
      previous_contract_per_month: periods[0]?.previous_per_month ?? 0,
      accured: stored.accured ?? null,
      inadvance: stored.inadvance ?? null,
      merged_date: stored.merged_date ?? null,
      amc_dataset,
      ...spanOf(amc_dataset),
      visit_schedule: own.map((visit) =>
        withOwnDays({
          ...visit,
          amc_date_add: Number(visit.amc_date_add) || 0,
          policy_name,
          frequency_dates: [],
        }),
      ),
      payment_table_dataset: paymentsOf(stored.id).map((payment, place) => ({
        ...payment,
        sno: place + 1,
        basic_value: amount(payment.basic_value),
        tax_amount: amount(payment.tax_amount),
        total_value: amount(payment.total_value),
      })),
    }
  })
}

export const loadedAgreement = <Head>(
  answer: StoredAgreement<Head>,
  visits: StoredVisits,
  lists: AgreementLists,
): LoadedAgreement<Head> => ({
  record: answer.data,
  terms: withTerms(answer.terms ?? []),
  lifts: liftsOf(answer, visits, lists),
  payment: paymentOf(answer.payment_schedule, lists),
  references: referencesIn(answer.payment_schedule),
  consolidated: inOrder(answer.consolidate_payment, 'payment_date').map((payment, place) => ({
    sno: place + 1,
    payment_date: payment.payment_date,
    basic_value: amount(payment.basic_value),
    tax_amount: amount(payment.tax_amount),
    total_value: amount(payment.total_amount),
    receipt_amt: payment.receipt_amt,
  })),
})

export const readPolicyVisits = async (lift_ids: readonly number[]) =>
  listOf<LiftPolicy>(await $api.get('getVisitSchedule/ByLift', { params: { lift_ids } }))

/**
 * Returns the visits of the lift's policy. Those that it already has keep their dates. Returns undefined if
 * nothing changes, or if the policy is unknown.
 */
function policyVisits(lift: LiftEntry, policies: readonly LiftPolicy[]): Visit[] | undefined {
  if (!policies.some(({ id }) => sameId(id, lift.lift_id))) return undefined
  const { visit_schedule: known } = lift
  const visits = withVisitsInSpan({ ...lift, visit_schedule: visitsOfPolicy(lift, policies) }).visit_schedule
  const knownOf = (visit: Visit) =>
    known.find(
      (one) => sameId(one.visit_type_id, visit.visit_type_id) && sameId(one.frequency_id, visit.frequency_id),
    )
  const isSame = visits.length === known.length && visits.every(knownOf)
  return isSame ? undefined : visits.map((visit) => knownOf(visit) ?? visit)
}

/**
 * Adds the visits of their policies to lifts without visits: the page of a draft may have been closed before
 * its visits were saved. Returns the same list if there is nothing to add.
 */
export async function withMissingVisits(lifts: readonly LiftEntry[]): Promise<readonly LiftEntry[]> {
  const bare = lifts.filter(({ visit_schedule }) => !visit_schedule.length)
  if (!bare.length) return lifts
  const policies = await readPolicyVisits(bare.map(({ lift_id }) => lift_id))
  const visitsOf = new Map(bare.map((lift) => [lift, visitsOfPolicy(lift, policies)]))
  if (![...visitsOf.values()].some((visits) => visits.length)) return lifts
  return lifts.map((lift) => {
    const visit_schedule = visitsOf.get(lift)
    return visit_schedule?.length ? withVisitsInSpan({ ...lift, visit_schedule }) : lift
  })
}

/**
 * Replaces visits that do not belong to their lift's policy, which may have been changed on the page of the
 * lift. Returns the same list if there is nothing to replace.
 */
export async function withRenewedVisits(lifts: readonly LiftEntry[]): Promise<readonly LiftEntry[]> {
  const policies = await foundOrNone(readPolicyVisits(lifts.map(({ lift_id }) => lift_id)))
  const renewed = lifts.map((lift) => policyVisits(lift, policies))
  if (!renewed.some(Boolean)) return lifts
  return lifts.map((lift, place) => ({ ...lift, visit_schedule: renewed[place] ?? lift.visit_schedule }))
}

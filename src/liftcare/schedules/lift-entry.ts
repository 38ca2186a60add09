/**
 * What quotations and contracts reckon with: the lifts of a customer, each with its maintenance periods, its visits and
 * its instalments. All days are held as they are stored, "YYYY-MM-DD".
 */

/** A figure as somebody typed it, or as it was stored. */
export type Typed = string | number | null

export interface RenewalType {
  id: number
  renewaltype: string
}

/** One of the consecutive spans for which a lift is maintained at one price. */
export interface Period {
  renewal_type_id: RenewalType | null
  no_of_years: Typed
  no_of_months: Typed
  no_of_days: Typed
  /** The first day and the last one. */
  amc_start_date: string | null
  end_date: string | null
  /** The day on which the next period begins. */
  end_date1: string | null
  /** The months that are paid for. */
  total_month: number
  basic_value: Typed
  per_month: Typed
  hike: Typed
}

/** Visits of one kind to one lift. */
export interface Visit {
  lift_id: number
  policy_name: string
  visit_type_id: number
  visit_type_name: string
  frequency_id: number
  frequency_name: string
  /** Days from the start to the first visit. */
  amc_date_add: number
  start_date: string | null
  end_date: string | null
  frequency_dates: string[]
}

/** What is paid for one lift on one day. */
export interface Instalment {
  sno: number
  lift_id: number
  payment_date: string
  due_date: string
  basic_value: string
  tax_amount: string
  total_value: string
  /** The total less a tenth. */
  tds_value: string
  /** Contracts also tell the months that are paid for, and the price of one. */
  total_month?: number
  per_month?: Typed
}

/** What is paid for all lifts on one day. */
export interface ConsolidatedInstalment extends Pick<
  Instalment,
  'sno' | 'payment_date' | 'basic_value' | 'tax_amount' | 'total_value'
> {
  /** What has been received of it; only contracts know that. */
  receipt_amt?: Typed
}

export interface LiftEntry {
  lift_id: number
  lift_code: string
  policy_name: string
  building_name: string
  block: string
  lift_make: string
  route_no: string
  /** The value at which the lift was sold. */
  sales_tcv: Typed
  lift_status?: string
  contract_no?: string
  contract_id?: number | null
  previous_contract_per_month?: Typed
  /** What its running contract costs altogether. */
  contract_value?: Typed
  /** What a lift brings into a merger. */
  accured?: Typed
  inadvance?: Typed
  merged_date?: string | null

  amc_dataset: Period[]
  visit_schedule: Visit[]
  payment_table_dataset: Instalment[]
  /** First and last day of all its periods. */
  total_start_date: string | null
  total_end_date: string | null
}

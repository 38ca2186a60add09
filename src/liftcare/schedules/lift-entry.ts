// The data from which quotations and contracts are calculated: the customer's lifts, each with its
// maintenance periods, visits and instalments. Days are kept as they are saved, "YYYY-MM-DD".

/** A number as the user typed it, or as it was saved. */
export type Typed = string | number | null

export interface RenewalType {
  id: number
  renewaltype: string
}

/** A time span in which a lift is maintained at one price. The periods of a lift follow each other. */
export interface Period {
  renewal_type_id: RenewalType | null
  no_of_years: Typed
  no_of_months: Typed
  no_of_days: Typed
  /** The first and the last day. */
  amc_start_date: string | null
  end_date: string | null
  /** The first day of the next period. */
  end_date1: string | null
  /** The number of months that are paid for. */
  total_month: number
  basic_value: Typed
  per_month: Typed
  hike: Typed
}

/** Recurring visits of one type to a lift. */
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

/** The amount due for one lift on one day. */
export interface Instalment {
  sno: number
  lift_id: number
  payment_date: string
  due_date: string
  basic_value: string
  tax_amount: string
  total_value: string
  /** The total value minus 10%. */
  tds_value: string
  /** The months paid for and the price per month. Only some contracts have them. */
  total_month?: number
  per_month?: Typed
}

/** The amount due for all lifts on one day. */
export interface ConsolidatedInstalment extends Pick<
  Instalment,
  'sno' | 'payment_date' | 'basic_value' | 'tax_amount' | 'total_value'
> {
  /** The amount received so far; only known for contracts. */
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
  /** The value for which the lift was sold. */
  sales_tcv: Typed
  lift_status?: string
  contract_no?: string
  contract_id?: number | null
  previous_contract_per_month?: Typed
  /** For a merger: the accrued and advance amounts from the lift's contract, and the day of the merger. */
  accured?: Typed
  inadvance?: Typed
  merged_date?: string | null

  amc_dataset: Period[]
  visit_schedule: Visit[]
  payment_table_dataset: Instalment[]
  /** The first and the last day of all periods together. */
  total_start_date: string | null
  total_end_date: string | null
}

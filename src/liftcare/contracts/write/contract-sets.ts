import { $api } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import type { LiftEntry } from '../../schedules/lift-entry'
import { contractFamily } from '../../schedules/records/record-family'
import { recordSets, rowSet } from '../../schedules/records/record-sets'
import type { Schedule } from '../../schedules/workbench/use-schedule'
import { byChecklist, byYear, plannedVisits } from './planned-visits'

/** The customer's own agreement name and work order number. Both are required for government customers. */
export interface Agreement {
  cust_agreement_name: string | null
  work_order_no: string | null
}

interface Options {
  id(): number
  agreement: Agreement
  ofPeriod(lift: LiftEntry): object
  /** Returns additional fields for the planned visits to a lift. */
  ofVisit(lift: LiftEntry): object
  /** The highest number for visits every "270 Days". The next visit is number 1 again. */
  rarest: 15 | 16
  /** Returns additional fields for a lift's visit dates, if the page also saves them in a separate set. */
  ofSplit?(lift: LiftEntry): object
  /** Whether the contract was loaded from the server. If not, it is being created. */
  isLoaded: boolean
  /**
   * Whether the visits, their planned dates or up-to-date instalments are missing on the server although the
   * rest was loaded.
   */
  lacksVisits?: boolean
  lacksPayments?: boolean
  lacksPlan?: boolean
}

/**
 * Returns the sets of rows of a contract: the same as for quotations, plus the planned dates of the visits.
 */
export function contractSets(schedule: Schedule, options: Options) {
  const { id, agreement, ofPeriod, ofVisit, ofSplit, rarest, isLoaded, lacksVisits, lacksPlan } = options
  const made = isLoaded ? {} : { creation_flag: 'true' }

  const liftDays = () =>
    schedule.lifts.map(({ lift_id, total_start_date: start, total_end_date: end }) => ({
      id: lift_id,
      contract_id: id(),
      amc_start_date: start && `${start} 00:00:00`,
      amc_end_date: end && `${end} 00:00:00`,
    }))
  const sets = recordSets(contractFamily, schedule, {
    id,
    ofPeriod,
    isLoaded,
    lacksVisits,
    lacksPayments: options.lacksPayments,
    marks: (set) => ({
      ...(set !== 'instalments' && made),
      ...(set === 'periods' && { lift_details: liftDays() }),
    }),
    ofPayment: () => ({
      cust_agreement_no: agreement.cust_agreement_name,
      work_order_no: agreement.work_order_no,
    }),
  })

  const split = rowSet(
    {
      failure: 'The visits are saved, but their dates are not.',
      rows: () =>
        plannedVisits(schedule.lifts, byYear).map(({ lift, start_date: date, visit_no }) => ({
          lift_id: lift.lift_id,
          date,
          visit_no,
          ...ofSplit?.(lift),
        })),
      write: (rows) =>
        $api.post('multipleInsert/AmcDateSplit', {
          amc_date_split: rows.map((row) => ({ ...row, contract_id: id() })),
          contract_id: id(),
        }),
    },
    isLoaded,
  )
  const planned = rowSet(
    {
      failure: 'The visits are saved, but no one is scheduled for them yet.',
      rows: () =>
        plannedVisits(schedule.lifts, byChecklist(rarest)).map(({ lift, visit, start_date, visit_no }) => ({
          lift_id: lift.lift_id,
          start_date,
          visit_no,
          visit_type_id: visit.visit_type_id,
          frequency: visit.frequency_id,
          created_by: session.number('USER_ID'),
          ...ofVisit(lift),
        })),
      write: (rows) =>
        $api.post('multipleInsert/visitFrequency', {
          visit_frequency_bulk: rows.map((row) => ({ ...row, contract_id: id() })),
          visit_freq_flag: false,
          contract_id: id(),
        }),
    },
    isLoaded && !lacksPlan,
  )
  const visitSets = [sets.visits, ...(ofSplit ? [split] : []), planned]

  return {
    ...sets,
    visits: {
      isDue: sets.visits.isDue,
      write: visitSets.map(({ write }) => write),
      writeIfDue: visitSets.map(({ writeIfDue }) => writeIfDue),
    },
  }
}

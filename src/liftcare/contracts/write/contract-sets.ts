import { $api } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import type { LiftEntry } from '../../schedules/lift-entry'
import { contractFamily } from '../../schedules/records/record-family'
import { recordSets, rowSet } from '../../schedules/records/record-sets'
import type { Schedule } from '../../schedules/workbench/use-schedule'
import { byChecklist, byYear, plannedVisits } from './planned-visits'

/** What a customer has agreed on besides; government customers must name both. */
export interface Agreement {
  cust_agreement_name: string | null
  work_order_no: string | null
}

interface Options {
  id(): number
  agreement: Agreement
  ofPeriod(lift: LiftEntry): object
  /** What each planned visit tells of its lift. */
  ofVisit(lift: LiftEntry): object
  /** The number up to which visits of "270 Days" are counted. */
  rarest: 15 | 16
  /** What the days of each lift's visits are noted with, where they are noted apart as well. */
  ofSplit?(lift: LiftEntry): object
  /** Whether the schedule shows what is stored; else the contract is being made. */
  isLoaded: boolean
  /** Whether its visits, or the days of them, are not stored all the same. */
  lacksVisits?: boolean
  lacksPlan?: boolean
}

/** The sets of rows of a contract. Those of a quotation, and the days on which somebody comes. */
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

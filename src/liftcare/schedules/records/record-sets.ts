import { $api } from '@/frame/requests/http'
import { fingerprint } from '@/kit/forms/unsaved'
import type { Step } from '@/kit/requests/chain'
import type { LiftEntry } from '../lift-entry'
import type { RecordFamily } from './record-family'
import { instalmentRows, paymentRow, periodRows, togetherRows, visitRows } from './record-rows'
import type { Schedule } from '../workbench/use-schedule'

interface Contents<Rows> {
  /** The message if the set could not be saved. */
  failure: string
  rows(): Rows
  /**
   * Returns the user's own entries in the set. Only these count as unsaved, because the rest is calculated
   * from other sets.
   */
  entries?(): unknown
  write(rows: Rows): Promise<unknown>
}

/** Creates a set of rows that remembers what the server has: the rows as loaded or as last saved. */
export function rowSet<Rows>({ failure, rows, entries = rows, write }: Contents<Rows>, isLoaded: boolean) {
  const entered = () => fingerprint(entries())
  let saved = entered()
  let held = isLoaded ? fingerprint(rows()) : null
  const isDue = () => held !== fingerprint(rows())

  async function run(sent: Rows) {
    const own = entered()
    // Until the response arrives, it is not known what is saved.
    held = null
    await write(sent)
    held = fingerprint(sent)
    saved = own
  }

  return {
    isDue,
    /** Whether leaving the page would lose entries in this set. */
    isUnsaved: () => entered() !== saved,
    /** Saves the rows, whether or not they have changed. */
    write: { failure, sends: rows, run } as Step,
    /** Saves the rows unless the server already has them. */
    writeIfDue: { failure, sends: rows, run: (sent: Rows) => isDue() && run(sent) } as Step,
  }
}

interface Options {
  /** Returns the id of the record to which the rows belong. */
  id(): number
  /** Returns additional fields that are sent with a set of rows. */
  marks(set: 'periods' | 'visits' | 'payment' | 'instalments' | 'together'): object
  /** Returns additional fields for each period of a lift. */
  ofPeriod(lift: LiftEntry): object
  /** Returns additional fields for the payment schedule. */
  ofPayment?(): object
  /** Whether the schedule was loaded from the server. */
  isLoaded: boolean
  /** Whether some visits are missing on the server although the schedule was loaded from it. */
  lacksVisits?: boolean
  /** Whether the instalments on the server are missing or outdated although the schedule was loaded from it. */
  lacksPayments?: boolean
}

/** Returns the sets of rows of a quotation or contract, with the steps that save them. */
export function recordSets(
  family: RecordFamily,
  schedule: Schedule,
  { id, marks, ofPeriod, ofPayment, isLoaded, lacksVisits, lacksPayments }: Options,
) {
  const owner = () => ({ [family.link]: id() })
  const owned = (rows: readonly object[]) => rows.map((row) => ({ ...row, ...owner() }))
  let paymentId: number | undefined

  const periods = rowSet(
    {
      failure: 'The maintenance periods were not saved.',
      rows: () => periodRows(schedule.lifts, ofPeriod),
      write: (rows) =>
        $api.post(family.periods, { amc_period_bulk: owned(rows), ...owner(), ...marks('periods') }),
    },
    isLoaded,
  )
  const visits = rowSet(
    {
      failure: 'The visits were not saved.',
      rows: () => visitRows(schedule.lifts),
      write: (rows) =>
        $api.post(family.visits, { visit_schedule_bulk: owned(rows), ...owner(), ...marks('visits') }),
    },
    isLoaded && !lacksVisits,
  )
  const instalments = rowSet(
    {
      failure: 'The payment schedule is saved, but its instalments are not.',
      // Instalments belong to the payment schedule saved before them, which may be a new row.
      rows: () => ({ payment_schedule_id: paymentId, rows: instalmentRows(schedule.lifts) }),
      write: ({ payment_schedule_id, rows }) =>
        $api.post(family.instalments, {
          payment_detail_bulk: rows.map((row) => ({ ...row, [family.paymentLink]: payment_schedule_id })),
          payment_schedule_id,
          ...marks('instalments'),
        }),
    },
    isLoaded && !lacksPayments,
  )
  const payment = rowSet(
    {
      failure: 'The payment schedule was not saved.',
      rows: () => ({ ...paymentRow(schedule), ...ofPayment?.() }),
      entries: () => ({ ...schedule.payment, ...ofPayment?.() }),
      async write(row) {
        const sent = { [family.payment]: { ...row, ...owner() }, ...marks('payment') }
        const answer = await $api.post<{ data: { id: number } }>(family.payment, sent)
        paymentId = answer.data.data.id
      },
    },
    isLoaded && !lacksPayments,
  )
  const together = rowSet(
    {
      failure: 'The instalments are saved, but their totals for all lifts are not.',
      rows: () => togetherRows(schedule),
      write: (rows) =>
        $api.post(family.together, {
          consolidate_payment_bulk: owned(rows),
          ...owner(),
          ...marks('together'),
        }),
    },
    isLoaded && !lacksPayments,
  )

  return {
    periods,
    visits,
    payment: {
      write: [payment.write, instalments.write, together.write],
      writeIfDue: [payment.writeIfDue, instalments.writeIfDue, together.writeIfDue],
      isUnsaved: payment.isUnsaved,
    },
    isUnsaved: () => [periods, visits, payment].some((set) => set.isUnsaved()),
  }
}

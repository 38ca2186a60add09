import { $api } from '@/frame/requests/http'
import { fingerprint } from '@/kit/forms/unsaved'
import type { Step } from '@/kit/requests/chain'
import type { LiftEntry } from '../lift-entry'
import type { RecordFamily } from './record-family'
import { instalmentRows, paymentRow, periodRows, togetherRows, visitRows } from './record-rows'
import type { Schedule } from '../workbench/use-schedule'

interface Contents<Rows> {
  /** What it means that the set is not stored. */
  failure: string
  rows(): Rows
  /** What the user enters of them. Until they are stored, the rest comes back with the sets from which it follows. */
  entries?(): unknown
  write(rows: Rows): Promise<unknown>
}

/** A set of rows that knows what the back end holds of it: what was loaded, or what was stored last. */
export function rowSet<Rows>({ failure, rows, entries = rows, write }: Contents<Rows>, isLoaded: boolean) {
  const entered = () => fingerprint(entries())
  const untouched = entered()
  const opened = fingerprint(rows())
  let held = isLoaded ? opened : null
  let isNew = !isLoaded
  const isDue = () => held !== fingerprint(rows())

  async function run(sent: Rows) {
    // While the answer is out nobody knows what is stored.
    held = null
    isNew = false
    await write(sent)
    held = fingerprint(sent)
  }

  return {
    isDue,
    /** Whether the user would lose something of it. */
    isUnsaved: () => (isNew ? entered() !== untouched : fingerprint(rows()) !== (held ?? opened)),
    /** Stores the set as it is. */
    write: { failure, sends: rows, run } as Step,
    /** Stores it when the back end holds something else. */
    writeIfDue: { failure, sends: rows, run: (sent: Rows) => isDue() && run(sent) } as Step,
  }
}

interface Options {
  /** The record to which the rows belong. */
  id(): number
  /** What goes with each set besides its rows. */
  marks(set: 'periods' | 'visits' | 'payment' | 'instalments' | 'together'): object
  /** What goes with each period. */
  ofPeriod(lift: LiftEntry): object
  /** What else is agreed on how it is paid. */
  ofPayment?(): object
  /** Whether the schedule shows what is stored. */
  isLoaded: boolean
  /** Whether its visits are not stored all the same. */
  lacksVisits?: boolean
}

export type RecordSets = ReturnType<typeof recordSets>

/** The sets of rows of a quotation or contract, each a step of what a press writes. */
export function recordSets(
  family: RecordFamily,
  schedule: Schedule,
  { id, marks, ofPeriod, ofPayment, isLoaded, lacksVisits }: Options,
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
      // They hang on the row above them, which may be a new one.
      rows: () => ({ payment_schedule_id: paymentId, rows: instalmentRows(schedule.lifts) }),
      write: ({ payment_schedule_id, rows }) =>
        $api.post(family.instalments, {
          payment_detail_bulk: rows.map((row) => ({ ...row, [family.paymentLink]: payment_schedule_id })),
          payment_schedule_id,
          ...marks('instalments'),
        }),
    },
    isLoaded,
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
    isLoaded,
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
    isLoaded,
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

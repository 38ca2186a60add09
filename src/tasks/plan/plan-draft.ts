import { timeOfText } from '@/kit/values/dates'
import { isDated, type DailyChoice, type DatedKind, type PlanKind, type StoredPlan } from './plan'

interface Window {
  start: string | null
  end: string | null
}

export interface DatedRow extends Window {
  date: string | null
}

/** A plan while it is edited. It keeps the values of each frequency when the user switches to another. */
export interface PlanDraft {
  kind: PlanKind | null
  daily: DailyChoice | null
  once: Window
  /** Start times of a task that is due several times a day. */
  times: (string | null)[]
  weekly: Window & { days: number[] }
  monthly: Window & { days: number[] }
  rows: Record<DatedKind, DatedRow[]>
}

const blankWindow = (): Window => ({ start: null, end: null })
export const blankRow = (): DatedRow => ({ date: null, ...blankWindow() })

export const blankPlan = (): PlanDraft => ({
  kind: null,
  daily: null,
  once: blankWindow(),
  times: [null],
  weekly: { ...blankWindow(), days: [] },
  monthly: { ...blankWindow(), days: [] },
  rows: {
    Quarterly: [blankRow()],
    'Half Yearly': [blankRow()],
    'Custom Date': [blankRow()],
    Annual: [blankRow()],
  },
})

/** Copies the saved plan into the draft. The values of the other frequencies stay as they are. */
export function loadPlan(draft: PlanDraft, stored: Partial<StoredPlan>): void {
  const kind = stored.frequency ?? null
  draft.kind = kind
  if (!kind) return
  const starts = (stored.start_time ?? []).map(timeOfText)
  const ends = (stored.end_time ?? []).map(timeOfText)
  const window = { start: starts[0] ?? null, end: ends[0] ?? null }

  if (isDated(kind)) {
    draft.rows[kind] = starts.map((start, index) => ({
      date: stored.start_date?.[index] ?? null,
      start,
      end: ends[index] ?? null,
    }))
  } else if (kind === 'Weekly') {
    draft.weekly = { ...window, days: (stored.day_of_the_week ?? []).map(Number) }
  } else if (kind === 'Monthly') {
    draft.monthly = { ...window, days: (stored.day_of_the_month ?? []).map(Number) }
  } else {
    draft.daily = stored.occurance === 'Once' ? 'Once' : 'Multiple'
    if (draft.daily === 'Once') draft.once = window
    else draft.times = starts
  }
}

/** Sorts entries by date or time. Empty ones come last. */
const inOrder = <Entry>(entries: readonly Entry[], momentOf: (entry: Entry) => string | null) =>
  [...entries].sort((a, b) => (momentOf(a) || 'never').localeCompare(momentOf(b) || 'never'))

/**
 * Returns the fields to save for the chosen frequency. Dates and times are sorted, because the next
 * occurrence of the task is the next entry in the list.
 */
export function planFields(draft: PlanDraft): Partial<StoredPlan> {
  const { kind } = draft
  if (!kind) return {}
  if (isDated(kind)) {
    const rows = inOrder(draft.rows[kind], ({ date, start }) => date && `${date} ${start ?? ''}`)
    const dates = rows.map(({ date }) => date ?? '')
    return {
      frequency: kind,
      start_time: rows.map(({ start }) => start ?? ''),
      end_time: rows.map(({ end }) => end ?? ''),
      start_date: dates,
      end_date: [...dates],
    }
  }
  if (kind === 'Weekly')
    return { frequency: kind, ...times(draft.weekly), day_of_the_week: draft.weekly.days }
  if (kind === 'Monthly') {
    const days = [...draft.monthly.days].sort((a, b) => a - b)
    return { frequency: kind, ...times(draft.monthly), day_of_the_month: days }
  }
  const daily = { frequency: kind, occurance: draft.daily }
  return draft.daily === 'Once'
    ? { ...daily, ...times(draft.once) }
    : { ...daily, start_time: inOrder(draft.times, (time) => time).map((time) => time ?? '') }
}

/** Returns the plan of a record without the fields left over from an earlier frequency. */
export function presentPlan(stored: Partial<StoredPlan>): Partial<StoredPlan> {
  const draft = blankPlan()
  loadPlan(draft, stored)
  return planFields(draft)
}

const times = ({ start, end }: Window) => ({ start_time: [start ?? ''], end_time: [end ?? ''] })

/** Whether everything is filled in for the chosen frequency, or null if none is chosen yet. */
export function isComplete(draft: PlanDraft): boolean | null {
  const { kind, daily } = draft
  if (!kind || (kind === 'Daily' && !daily)) return null
  if (isDated(kind)) {
    const rows = draft.rows[kind]
    return rows.length > 0 && rows.every((row) => row.date && isSet(row))
  }
  if (kind === 'Weekly' || kind === 'Monthly') {
    const block = kind === 'Weekly' ? draft.weekly : draft.monthly
    return block.days.length > 0 && isSet(block)
  }
  return daily === 'Once' ? isSet(draft.once) : draft.times.every(Boolean)
}

/** Whether the plan has the days that its frequency needs. Without them, no one would get the work. */
export function hasDays({ kind, weekly, monthly, rows }: PlanDraft): boolean {
  if (kind === 'Weekly') return weekly.days.length > 0
  if (kind === 'Monthly') return monthly.days.length > 0
  if (kind !== 'Custom Date' && kind !== 'Annual') return true
  return rows[kind].length > 0 && rows[kind].every(({ date }) => date)
}

const isSet = ({ start, end }: Window) => Boolean(start && end)

import { session, UNFINISHED } from '@/frame/session/session'
import { logFailure } from '@/kit/requests/log'
import { sameId } from '@/kit/values/ids'
import type { ClosingStatus } from '../../plan/occurrence'
import type { DateRange } from '../../plan/succession/fast-forward'
import type { TaskItem } from '../items/task-item'

/** The fields that decide when work is due next. They contain nothing that people have written. */
const FIELDS = [
  'id',
  'users_id',
  'checklist_id',
  'task_id',
  'subtask_id',
  'frequency',
  'occurance',
  'start_date',
  'end_date',
  'start_time',
  'end_time',
  'day_of_the_week',
  'day_of_the_month',
  'actual_start_date',
  'actual_monthyear',
  'switch_task_flags',
  'tbl_kpi_additions_id',
  'task_active',
] as const satisfies (keyof TaskItem)[]

export interface Settled {
  range: DateRange
  /** The fields that close the work and the missed occurrences. */
  closing: object
}

/** Work that was or may have been closed or handed over, and still needs its next date. */
export interface Unfinished extends Pick<TaskItem, (typeof FIELDS)[number]> {
  left: ClosingStatus | 'reassigned'
  /** Set if the work was closed together with everything that was missed since. */
  settled?: Settled
  /** Identifies the page load in which this happened. */
  page: number
}

const thisPage = () => performance.timeOrigin

const key = () =>
  [UNFINISHED, session.text('domain'), session.text('USER_ID'), session.text('ENTITY_ID')].join('_')

function read(): Unfinished[] {
  try {
    const entries: unknown = JSON.parse(localStorage.getItem(key()) ?? '[]')
    return Array.isArray(entries) ? entries : []
  } catch {
    return []
  }
}

function store(entries: readonly Unfinished[]) {
  try {
    if (entries.length) localStorage.setItem(key(), JSON.stringify(entries))
    else localStorage.removeItem(key())
  } catch (error) {
    // The browser storage is full. The user can still retry from the message.
    logFailure('Unfinished work', error)
  }
}

export function noteUnfinished(item: TaskItem, left: Unfinished['left'], settled?: Settled) {
  const kept = Object.fromEntries(FIELDS.map((field) => [field, item[field]])) as unknown as Unfinished
  store([...read().filter(({ id }) => !sameId(id, item.id)), { ...kept, left, settled, page: thisPage() }])
}

export const forgetUnfinished = ({ id }: Pick<TaskItem, 'id'>) =>
  store(read().filter((one) => !sameId(one.id, id)))

/** Returns the unfinished work of earlier page loads. Work of this one can be resumed from its message. */
export const leftUnfinished = () => read().filter(({ page }) => page !== thisPage())

import { fewNames } from '@/kit/requests/partly-saved'
import type { ChecklistType } from './checklist'

/** The actions for a task or subtask in the checklist editor. */
export type RowActionName =
  | 'subtasks'
  | 'delete'
  | 'assign case'
  | 'visits'
  | 'frequency'
  | 'assign'
  | 'form'
  | 'reassign'
  | 'sla'
  | 'kpis'

export interface EditedRow {
  /** 0 until the row is saved. */
  id: number | string
  assignes?: unknown[] | null
  frequency?: string | null
  /** 1 if a template has fixed the plan. */
  default_frequency?: number | null
  /** Whether the task has subtasks, as true or 1. */
  subtask_status?: boolean | number | null
}

export interface EditorState {
  type: ChecklistType | null
  isViewed: boolean
  mayEdit: boolean
  /** Whether the organisation maintains lifts. */
  hasLifts: boolean
  /** Actions that this editor does not offer. */
  without?: readonly RowActionName[]
}

export interface RowChoice {
  action: RowActionName
  /** The name of the icon button. */
  title: string
  /** The name in the menu on phones. Without it, the action is not offered there. */
  entry?: string
  disabled?: boolean
}

const frequencyTitle = ({ frequency }: EditedRow) =>
  frequency ? `Frequency :(${frequency})` : 'Set Frequency'

/**
 * Returns the actions for a task, in the order in which they are shown. "Inactivate" is always the last one:
 * rows have different numbers of actions, and it must not be where the next row has another one.
 */
export function taskChoices(row: EditedRow, state: EditorState): RowChoice[] {
  const { type, isViewed, hasLifts } = state
  const isCase = type === 'case'
  const isPlannable = type !== null && !isCase && Number(row.default_frequency) !== 1
  return offered(row, state, [
    { action: 'subtasks', title: 'Show SubTasks', entry: 'Show SubTasks' },
    isCase && { action: 'assign case', title: 'To Assign', entry: 'Assign To' },
    type !== null && !isCase && hasLifts && { action: 'visits', title: 'Visit Reference' },
    isPlannable && { action: 'frequency', title: frequencyTitle(row), entry: 'Set Frequency' },
    isPlannable && type !== 'responsibility' && assignChoice(row),
    type !== null && { action: 'form', title: 'Set Form', entry: 'Set Form' },
    hasPeople(row) && { action: 'reassign', title: 'Reassign' },
    isCase && Number(row.subtask_status) !== 1 && { action: 'sla', title: 'Set SLA', entry: 'Set SLA' },
    type !== null && { action: 'kpis', title: 'Assign kpi' },
    !isViewed && { action: 'delete', title: 'Inactivate', entry: 'Delete' },
  ])
}

export function subtaskChoices(row: EditedRow, state: EditorState): RowChoice[] {
  const { type, isViewed } = state
  const isCase = type === 'case'
  const isPlannable = type !== null && !isCase
  return offered(row, state, [
    isCase && { action: 'assign case', title: 'Assign To', entry: 'Assign To' },
    isPlannable && { action: 'frequency', title: frequencyTitle(row), entry: 'Set Frequency' },
    isPlannable && type !== 'responsibility' && assignChoice(row),
    type !== null && { action: 'form', title: 'Set Form', entry: 'Set Form' },
    hasPeople(row) && { action: 'reassign', title: 'Reassign' },
    isCase && { action: 'sla', title: 'Set SLA', entry: 'Set SLA' },
    !isViewed && { action: 'delete', title: 'Inactivate', entry: 'Delete' },
  ])
}

/** Returns how to assign the tasks or, if someone may already have some, the names of the others. */
export function assignmentHint(
  rows: readonly (EditedRow & { stored: string })[],
  { type, isViewed, mayEdit }: EditorState,
): string {
  const saved = rows.filter(({ id }) => id)
  if (type !== 'process' || isViewed || !mayEdit || !saved.length) return ''
  // Subtasks can have assignees although their task has none.
  const isFree = (row: EditedRow) =>
    !hasPeople(row) && Number(row.subtask_status) !== 1 && Number(row.default_frequency) !== 1
  const free = saved.filter(isFree)
  if (!free.length) return ''
  if (free.length < saved.length) return `Not assigned yet: ${fewNames(free.map(({ stored }) => stored))}`
  const isPlanned = saved.every(({ frequency }) => frequency)
  return `No one has these tasks yet. Beside each task, choose ${isPlanned ? '' : '"Set Frequency", then '}"Assign To".`
}

const hasPeople = ({ assignes }: EditedRow) => Boolean(assignes?.length)

const assignChoice = ({ frequency }: EditedRow): RowChoice =>
  frequency
    ? { action: 'assign', title: 'Assign To', entry: 'Assign To' }
    : { action: 'assign', title: 'Set Frequency First', entry: 'Set Frequency First', disabled: true }

/** Returns the actions that apply to a row, depending on the user's rights and whether the row is saved. */
function offered(row: EditedRow, { mayEdit, without }: EditorState, choices: (RowChoice | false)[]) {
  return choices.filter((choice): choice is RowChoice => {
    if (!choice || without?.includes(choice.action)) return false
    if (!mayEdit) return choice.action === 'subtasks'
    return choice.action === 'delete' || Boolean(row.id)
  })
}

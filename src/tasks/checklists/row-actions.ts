import type { ChecklistType } from './checklist'

/** What can be done with a task or subtask in the checklist editor. */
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
  /** 0 until the row is stored. */
  id: number | string
  assignes?: unknown[] | null
  frequency?: string | null
  /** 1 when the plan was fixed by a template. */
  default_frequency?: number | null
  /** True or 1 when the task has subtasks. */
  subtask_status?: boolean | number | null
}

export interface EditorState {
  type: ChecklistType | null
  isViewed: boolean
  mayEdit: boolean
  /** The organisation looks after lifts. */
  hasLifts: boolean
  /** Actions that the editor does not offer at all. */
  without?: readonly RowActionName[]
}

export interface RowChoice {
  action: RowActionName
  /** Of the icon. */
  title: string
  /** In the menu of a narrow screen, where the action is offered there too. */
  entry?: string
  disabled?: boolean
}

const frequencyTitle = ({ frequency }: EditedRow) =>
  frequency ? `Frequency :(${frequency})` : 'Set Frequency'

/** The actions in the order in which they stand; one that does not apply is null. */
export function taskChoices(row: EditedRow, state: EditorState): RowChoice[] {
  const { type, isViewed, hasLifts } = state
  const isCase = type === 'case'
  const isPlannable = type !== null && !isCase && Number(row.default_frequency) !== 1
  return offered(row, state, [
    { action: 'subtasks', title: 'Show SubTasks', entry: 'Show SubTasks' },
    !isViewed && { action: 'delete', title: 'Inactivate', entry: 'Delete' },
    isCase && { action: 'assign case', title: 'To Assign', entry: 'Assign To' },
    type !== null && !isCase && hasLifts && { action: 'visits', title: 'Visit Reference' },
    isPlannable && { action: 'frequency', title: frequencyTitle(row), entry: 'Set Frequency' },
    isPlannable && type !== 'responsibility' && assignChoice(row),
    type !== null && { action: 'form', title: 'Set Form', entry: 'Set Form' },
    hasPeople(row) && { action: 'reassign', title: 'Reassign' },
    isCase && Number(row.subtask_status) !== 1 && { action: 'sla', title: 'Set SLA', entry: 'Set SLA' },
    type !== null && { action: 'kpis', title: 'Assign kpi' },
  ])
}

export function subtaskChoices(row: EditedRow, state: EditorState): RowChoice[] {
  const { type, isViewed } = state
  const isCase = type === 'case'
  const isPlannable = type !== null && !isCase
  return offered(row, state, [
    !isViewed && { action: 'delete', title: 'Inactivate', entry: 'Delete' },
    isCase && { action: 'assign case', title: 'Assign To', entry: 'Assign To' },
    isPlannable && { action: 'frequency', title: frequencyTitle(row), entry: 'Set Frequency' },
    isPlannable && type !== 'responsibility' && assignChoice(row),
    type !== null && { action: 'form', title: 'Set Form', entry: 'Set Form' },
    hasPeople(row) && { action: 'reassign', title: 'Reassign' },
    isCase && { action: 'sla', title: 'Set SLA', entry: 'Set SLA' },
  ])
}

const hasPeople = ({ assignes }: EditedRow) => Boolean(assignes?.length)

const assignChoice = ({ frequency }: EditedRow): RowChoice =>
  frequency
    ? { action: 'assign', title: 'Assign To', entry: 'Assign To' }
    : { action: 'assign', title: 'Set Frequency First', entry: 'Set Frequency First', disabled: true }

/** A row that is not stored yet can only be taken out; whoever may not edit can only look. */
function offered(row: EditedRow, { mayEdit, without }: EditorState, choices: (RowChoice | false)[]) {
  return choices.filter((choice): choice is RowChoice => {
    if (!choice || without?.includes(choice.action)) return false
    if (!mayEdit) return choice.action === 'subtasks'
    return choice.action === 'delete' || Boolean(row.id)
  })
}

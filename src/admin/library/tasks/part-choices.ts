/*
 * Decides which buttons a task or subtask row offers. Conditions are combined from the row and the
 * editor's state, each action is either built or false, and the false ones are dropped at the end.
 * A blank name rules out every action.
 */
import type { ChecklistType } from '@/tasks/checklists/checklist'
import type { RowChoice } from '@/tasks/checklists/row-actions'
import { isInUse, type Part, type Task } from './parts'

interface EditorState {
  type: ChecklistType | null
  isViewed: boolean
  mayInactivate: boolean
}

/** Returns the actions for a task or subtask of a template, in the order of the buttons. */
export function partChoices(part: Part | Task, { type, isViewed, mayInactivate }: EditorState): RowChoice[] {
  const isNamed = part.name.trim() !== ''
  // Inactive or unnamed subtasks do not count, so a task with only such subtasks can still get its
  // own frequency. A subtask has no list and yields an empty one.
  const subtasks = 'subtasks' in part ? part.subtasks.filter((one) => isInUse(one) && one.name.trim()) : []
  const isSet = type !== null && !isViewed && isNamed
  // A task with subtasks is scheduled by its subtasks.
  const isPlannable = isSet && type !== 'case' && subtasks.length === 0
  const frequency = part.frequency ? `Frequency: ${part.frequency}` : 'Set Frequency'
  const choices: (RowChoice | false)[] = [
    'subtasks' in part && isNamed && { action: 'subtasks', title: 'Show SubTasks', entry: 'Show SubTasks' },
    isSet && { action: 'form', title: 'Set Form', entry: 'Set Form' },
    isSet && type === 'case' && { action: 'sla', title: 'Set SLA', entry: 'Set SLA' },
    isPlannable && { action: 'frequency', title: frequency, entry: frequency },
    !isViewed && mayInactivate && isNamed && { action: 'delete', title: 'Inactivate', entry: 'Inactivate' },
  ]
  return choices.filter((choice) => choice !== false)
}

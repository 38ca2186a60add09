import type { Id } from '@/kit/values/ids'
import { datedOccurrences, firstOccurrences, type Assignment } from './work'

/** What follows after a plan or the people of a task have been stored; the screens differ in these things only. */
export interface AssignmentKind {
  of: 'Task' | 'SubTask'
  /** The back end makes the first occurrences around days off, or they are posted as these rows. */
  first: 'asked' | ((assignment: Assignment) => { users_id: Id }[])
  /** The times of the plan are stored for each person; those of a task take the place of the former ones. */
  slots?: 'added' | 'replaced'
  /** Times that bear the entity. */
  slotEntity?: boolean
  /** Whether escalations follow, and from where they count. */
  escalates?: 'from the plan' | 'from the occurrence'
  /** Escalations that bear the entity. */
  triggerEntity?: boolean
  /** Who hears of the work by mail. */
  mails?: 'all but those left out' | 'all when it escalates'
}

/** The screens that assign work. */
export const assignmentKinds = {
  task: {
    of: 'Task',
    first: 'asked',
    slots: 'replaced',
    escalates: 'from the plan',
    mails: 'all but those left out',
  },
  /** Subtasks that follow their task: the mail about the task tells of them. */
  subtaskOfTask: {
    of: 'SubTask',
    first: 'asked',
    slots: 'added',
    escalates: 'from the plan',
    triggerEntity: true,
  },
  subtask: {
    of: 'SubTask',
    first: 'asked',
    slots: 'added',
    escalates: 'from the plan',
    mails: 'all when it escalates',
  },
  newSubtask: {
    of: 'SubTask',
    first: 'asked',
    slots: 'added',
    slotEntity: true,
    escalates: 'from the occurrence',
    mails: 'all when it escalates',
  },
  taskList: { of: 'Task', first: firstOccurrences, slots: 'replaced' },
  subtaskList: { of: 'SubTask', first: firstOccurrences, slots: 'added' },
  /** The tasks of a role-based checklist, once somebody fills the role. */
  role: { of: 'Task', first: datedOccurrences },
} satisfies Record<string, AssignmentKind>

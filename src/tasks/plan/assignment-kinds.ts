import type { Id } from '@/kit/values/ids'
import { datedOccurrences, firstOccurrences, type Assignment } from './work'

/** What happens after a task's plan or assignees have been saved. Only this differs between the screens. */
export interface AssignmentKind {
  of: 'Task' | 'SubTask'
  /** Whether the server creates the first occurrences, if no one has had any yet. */
  asks?: boolean
  /**
   * Returns the first occurrences of people who have had none yet, which are saved before the times of the
   * plan. If it is left out or returns undefined, they begin with the next time of the plan.
   */
  first?: (assignment: Assignment) => { users_id: Id }[] | undefined
  /** Whether the times of the plan are saved for each person, and whether they replace the earlier ones. */
  slots?: 'added' | 'replaced'
  /** Whether the saved times include the entity. */
  slotEntity?: boolean
  /** The time from which escalations count. Left out if nothing escalates. */
  escalates?: 'from the plan' | 'from the occurrence'
  /** Whether the escalations include the entity. */
  triggerEntity?: boolean
  /** Who is notified by email, if anyone. "Those left out" are the people whom the scenario excludes. */
  mails?: 'all but those left out' | 'all when it escalates'
}

/** The screens that assign work. */
export const assignmentKinds = {
  task: { of: 'Task', slots: 'replaced', escalates: 'from the plan', mails: 'all but those left out' },
  /** Subtasks that take over the plan or assignees of their task. No separate email is sent for them. */
  subtaskOfTask: {
    of: 'SubTask',
    asks: true,
    slots: 'added',
    escalates: 'from the plan',
    triggerEntity: true,
  },
  subtask: {
    of: 'SubTask',
    asks: true,
    slots: 'added',
    escalates: 'from the plan',
    mails: 'all when it escalates',
  },
  newSubtask: {
    of: 'SubTask',
    asks: true,
    slots: 'added',
    slotEntity: true,
    escalates: 'from the occurrence',
    mails: 'all when it escalates',
  },
  taskList: { of: 'Task', first: firstOccurrences, slots: 'replaced' },
  subtaskList: { of: 'SubTask', first: firstOccurrences, slots: 'added' },
  /**
   * The tasks of a role-based checklist, assigned when the checklist gets new assignees. There are no emails,
   * because people would get one for each task.
   */
  role: { of: 'Task', first: datedOccurrences, escalates: 'from the plan' },
} satisfies Record<string, AssignmentKind>

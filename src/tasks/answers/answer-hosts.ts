/*
 * Describes how a task's form is titled, laid out and kept in each place where the task is closed.
 * Two base hosts, for tasks and for case tasks, are spread into variants that override single
 * settings.
 */
import { session } from '@/frame/session/session'
import type { AnswerHost } from '@/kit/answers/use-answers'
import type { Id } from '@/kit/values/ids'
import { nameOfItem, type TaskItem } from '../mytasks/items/task-item'

type Named = Pick<TaskItem, 'id' | 'subtask_name' | 'task_name'>

/**
 * User and kind are part of the key, so a task and a case task with the same id stay apart: 'task'
 * and id 12 give "<user> answers task 12".
 */
const keptAs =
  (kind: string) =>
  ({ id }: { id: Id }) =>
    `${session.text('USER_ID')} answers ${kind} ${id}`

const task: AnswerHost<Named> = {
  titleOf: nameOfItem,
  layout: 'rows',
  inverted: 'rows',
  keysLines: false,
  keptAs: keptAs('task'),
}

const caseTask: AnswerHost<{ id: Id; form_name?: unknown }> = {
  titleOf: ({ form_name }) => String(form_name ?? ''),
  layout: 'blocks',
  inverted: 'columns',
  keysLines: false,
  keptAs: keptAs('case'),
}

/** How the form of a task is shown, depending on where the task is closed. */
export const answerHosts = {
  pane: task,
  landing: task,
  tabbed: { ...task, layout: 'blocks' },
  calendar: { ...task, keysLines: true },
  casePane: caseTask,
  caseCard: { ...caseTask, keysLines: true },
} satisfies Record<string, AnswerHost<never>>

import type { AnswerHost } from '@/kit/answers/use-answers'
import { nameOfItem, type TaskItem } from '../mytasks/items/task-item'

type Named = Pick<TaskItem, 'subtask_name' | 'task_name'>

const task: AnswerHost<Named> = { titleOf: nameOfItem, layout: 'rows', inverted: 'rows', keysLines: false }

const caseTask: AnswerHost<{ form_name?: unknown }> = {
  titleOf: ({ form_name }) => String(form_name ?? ''),
  layout: 'blocks',
  inverted: 'columns',
  keysLines: false,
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

import { onMounted } from 'vue'
import { enterOpened } from '@/kit/forms/first-field'
import type { Id } from '@/kit/values/ids'
import { isOn } from '@/kit/values/switches'
import type { EditorKind } from './editor-kind'
import { subtaskTable } from './line-tables'
import { useLines, type Line } from './lines'

interface Subtasks {
  checklist: Id
  task: Line
  locked: boolean
}

/**
 * Loads the subtasks of a task. If it has none yet, adds an empty line at once and focuses it. `element` returns the
 * element around the list.
 */
export function useSubtasks(
  { checklist, task, locked }: Subtasks,
  kind: EditorKind,
  element: () => Element | null,
) {
  const list = useLines(subtaskTable(checklist, task, kind))
  if (!locked && !isOn(task.subtask_status)) {
    list.add()
    onMounted(() => enterOpened(element))
  }
  void list.read()
  return list
}

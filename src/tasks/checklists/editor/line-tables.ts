/*
 * Supplies the requests through which a list of lines is loaded and saved, once for the tasks of a
 * checklist and once for the subtasks of a task. Task requests first await the id of the
 * checklist, whereas subtasks are given it. A new subtask takes two steps, create and then follow,
 * which share an object held in a map.
 */
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { rowsOrNone } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'
import { autoAssignSubtask } from '../../plan/subtask-auto-assign'
import type { EditorKind } from './editor-kind'
import type { Line, LineTable, StoredLine } from './lines'

/** Loads and saves the tasks of a checklist. New tasks wait until the checklist is saved. */
export function taskTable(kind: EditorKind, checklist: () => Promise<Id>): LineTable {
  // The full editor sends the position every time, the plain one only if the task has moved. As
  // create leaves isMoved false, the plain editor sends a new task without a position.
  const body = async (line: Line, place: number, isMoved = false) => ({
    chcklist_tasks: { name: line.name, checklist_id: await checklist(), ...kind.withTask(place, isMoved) },
  })
  return {
    ready: checklist,
    read: async () =>
      rowsOrNone<StoredLine>($tenant.get(path`chcklist_tasks/${await checklist()}/tasks?active=true`)),
    update: async (line, place, isMoved) =>
      $tenant.patch(path`chcklist_tasks/${line.id}`, await body(line, place, isMoved)),
    create: async (line, place) =>
      (await $tenant.post<{ data: { id: Id } }>('chcklist_tasks', await body(line, place))).data.data.id,
  }
}

/** Loads and saves the subtasks of a task. New ones take over its plan, assignees and usually its KPIs. */
export function subtaskTable(checklist: Id, task: Line, kind: EditorKind): LineTable {
  // Keyed by the line's key, because its id is still 0 when create starts.
  const added = new Map<number, ReturnType<typeof autoAssignSubtask>>()
  return {
    readsNew: true,
    read: () => rowsOrNone<StoredLine>($tenant.get(path`chcklist_subtasks/${task.id}/subtasks?active=true`)),
    update: (line, place, isMoved) =>
      $tenant.patch(path`chcklist_subtasks/${line.id}`, {
        chcklist_sub_tasks: {
          ...(isMoved && { display_order: place, entity: session.text('ENTITY_ID') }),
          name: line.name,
          checklist_tasks_id: task.id,
        },
      }),
    create(line, place) {
      const subtask = autoAssignSubtask({
        taskid: task.id,
        chid: checklist,
        value: line.name,
        columName: 'name',
        withForm: kind.withForm(),
      })
      // Stored before the request starts, so that follow finds it even if the response is lost.
      added.set(line.key, subtask)
      return subtask.create({
        display_order: place,
        kpiValue: kind.isFull ? task.tbl_kpi_additions_id : undefined,
      })
    },
    async follow(line) {
      await added.get(line.key)!.assign(line.id)
      // Set only after the assignment succeeds. If that fails, follow can run again with the same
      // object.
      task.subtask_status = true
    },
  }
}

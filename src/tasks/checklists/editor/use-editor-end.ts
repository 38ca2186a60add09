import { ref } from 'vue'
import { mayLeave } from '@/kit/forms/leaving'
import { global_push_toast } from '@/kit/messages/toast'
import { PartlySavedError } from '@/kit/requests/save-failure'
import { useWriting } from '@/kit/requests/writing'
import type { Id } from '@/kit/values/ids'
import { inactivate, inactivateTasks, removeWork } from '../assigned-work'
import type { useChecklistFields } from './checklist-fields'
import type { EditorKind } from './editor-kind'
import type { useLines } from './lines'

interface Editing {
  kind: EditorKind
  fields: ReturnType<typeof useChecklistFields>
  tasks: ReturnType<typeof useLines>
  /** The subtasks that are currently shown. */
  subtasks(): ReturnType<typeof useLines> | undefined
  isUnsaved(): boolean
  /** Whether the checklist is new, so that cancelling deletes it again. */
  isBegun: boolean
  locked: boolean
  mayDiscard(): Promise<boolean>
  close(changed: boolean): void
}

/** Ends the editing of a checklist, by saving everything or by cancelling. */
export function useEditorEnd(editing: Editing) {
  const { kind, fields, tasks, subtasks, isBegun, close } = editing
  const { busy, write } = useWriting('Checklist')
  const nameless = ref('')

  /** Waits for running saves: pressing a button makes the user leave a field, which saves it. */
  async function settle() {
    await fields.settled()
    // Without a checklist, its tasks would wait forever.
    if (fields.checklist.id) await Promise.all([tasks.settled(), subtasks()?.settled()])
  }

  async function storeAll() {
    await settle()
    const isNameless = fields.checklist.id ? !fields.taken && fields.restoreName() : !fields.unsaved
    if (isNameless) {
      if (!fields.taken) nameless.value = 'Checklist Name is Empty.!'
      return
    }
    const isStored = (await fields.confirm()) && (await tasks.saveAll())
    const areSubtasksStored = (await subtasks()?.saveAll()) ?? true
    // A notice already tells the user what to do.
    if (fields.taken) return
    if (!isStored || !areSubtasksStored) {
      const reason = fields.problem || tasks.problem || subtasks()?.problem
      throw new PartlySavedError(`Not everything is saved. ${reason}`)
    }
    global_push_toast('success', 'Saved successfully!')
    close(true)
  }

  /** Deletes the checklist and the work that people have from it. */
  async function discard(id: Id) {
    const steps = [() => removeWork('checklist', id), () => inactivate('checklist', id)]
    for (const step of kind.isFull ? steps : steps.reverse()) await step()
    await inactivateTasks(id, fields.checklist.name ?? '')
    if (kind.isFull) global_push_toast('success', 'Checklist Deleted Successfully')
    close(true)
  }

  async function cancel(hasAgreed = false) {
    if (!(await write(settle))) return
    const { id } = fields.checklist
    if (id && isBegun) {
      if (await editing.mayDiscard()) await write(() => discard(id), 'The checklist was not discarded.')
    } else if (hasAgreed || (await mayLeave(editing.isUnsaved))) close(Boolean(id) && !editing.locked)
  }

  return { busy, nameless, save: () => write(storeAll), cancel }
}

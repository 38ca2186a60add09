import { computed, reactive, ref } from 'vue'
import { $tenant } from '@/frame/requests/http'
import { createOnce } from '@/kit/requests/create-once'
import { listOf, rowsOrNone } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { reasonOf } from '@/kit/requests/save-failure'
import { sameValues, sameId, type Id } from '@/kit/values/ids'
import type { Checklist } from '../checklist'
import { fullEditor, type EditorKind } from './editor-kind'

export type ChecklistField = Exclude<keyof Checklist, 'id' | 'created_by' | 'transfer'>

const blank = (): Checklist => ({
  id: 0,
  name: null,
  description: null,
  templatename: null,
  industry: null,
  process_id_mutiple: [],
  processid: null,
  tbl_kpi_additions_id: [],
  ticket_category: null,
  drive_type: null,
  policy_type: null,
  highway_landing_type_id: null,
})

/**
 * Saves each field of a checklist when it changes. The first one creates the checklist, and others wait for
 * its id. What fails is retried with the next change.
 */
export function useChecklistFields(
  kind: EditorKind,
  stored: Partial<Checklist> | null,
  onCreated: () => void,
) {
  const checklist = reactive<Checklist>({ ...blank(), ...stored })
  const due = reactive(new Set<ChecklistField>())
  /** The previous values of fields that are being edited. */
  const typed = reactive(new Map<ChecklistField, string>())
  const problem = ref('')
  const taken = ref('')
  let storedName = checklist.name
  /** The name under which the checklist may have been created although the response was lost. */
  let uncertain: string | null = null
  let running: Promise<void> | null = null

  const create = createOnce({
    // After a lost response, a checklist with only these fields counts as the one created here.
    find: async (chcklist: Partial<Checklist>) =>
      listOf<Checklist>(await $tenant.get('chcklistmasters?active=true')).filter((one) =>
        sameValues(one, { ...blank(), ...chcklist }, 'name', 'description', 'templatename', 'industry'),
      ),
    known: () => [],
    create: async (chcklist) =>
      (await $tenant.post<{ data: { id: Id } }>('chcklistmasters', { chcklist })).data.data,
    change: ({ id }, chcklist) => $tenant.patch(path`chcklistmasters/${id}`, { chcklist }),
  })

  const namesakes = (name: string) =>
    rowsOrNone<Checklist>($tenant.get('validate_checklist_name/', { params: { checklist_name: name } }))

  /** Whether another checklist has the name. One that this editor may have created is adopted instead. */
  async function isTaken(name: string) {
    const others = (await namesakes(name)).filter(({ id }) => !sameId(id, checklist.id))
    if (!checklist.id && uncertain === name && others[0]) {
      checklist.id = others[0].id
      onCreated()
      return false
    }
    return others.length > 0
  }

  async function write(field: ChecklistField) {
    const value = checklist[field]
    if (field === 'name' && kind.isFull && (await isTaken(String(value)))) {
      taken.value = `'${value}' already exists!`
      checklist.name = ''
      return
    }
    const chcklist = { [field]: value, ...kind.withField(!checklist.id) }
    if (checklist.id) {
      await $tenant.patch(path`chcklistmasters/${checklist.id}`, { chcklist })
    } else {
      uncertain = checklist.name
      checklist.id = (await create(chcklist)).id
      onCreated()
    }
    if (field === 'name') storedName = String(value)
  }

  async function run() {
    try {
      for (const field of due) {
        due.delete(field)
        await write(field).catch((error) => {
          due.add(field)
          throw error
        })
      }
      problem.value = ''
    } catch (error) {
      logFailure('Checklist', error)
      problem.value = reasonOf(error)
    } finally {
      running = null
    }
  }

  /** Saves the given fields and any that failed before. An empty name is replaced by the previous one. */
  async function save(...fields: ChecklistField[]) {
    for (const field of fields) {
      const before = typed.get(field)
      typed.delete(field)
      if (field !== 'name' || checklist.name?.trim()) due.add(field)
      else if (checklist.id && before) checklist.name = before
    }
    if (due.size) running ??= run()
    await running
    return due.size === 0
  }

  /** Restores the saved name if the field is empty. Returns whether it did. */
  function restoreName() {
    const isEmptied = Boolean(checklist.id && storedName && !checklist.name?.trim())
    if (isEmptied) checklist.name = storedName
    return isEmptied
  }

  /** Resolves when no field is being saved. */
  const settled = async () => void (await running)

  /** Saves all remaining changes and who made the last one. Returns whether that succeeded. */
  async function confirm() {
    if (!(await save()) || taken.value || !checklist.id) return false
    try {
      await $tenant.patch(path`chcklistmasters/${checklist.id}`, { chcklist: fullEditor.withField(false) })
      return true
    } catch (error) {
      logFailure('Checklist', error)
      problem.value = reasonOf(error)
      return false
    }
  }

  function type(field: 'name' | 'description', text: string) {
    const before = typed.get(field) ?? checklist[field] ?? ''
    if (text === before) typed.delete(field)
    else typed.set(field, before)
    checklist[field] = text
  }

  function change(field: ChecklistField, value: unknown) {
    Object.assign(checklist, { [field]: value })
    return save(field)
  }

  return reactive({
    checklist,
    problem,
    /** The message to show if another checklist has the name. */
    taken,
    unsaved: computed(() => due.size > 0 || typed.size > 0),
    type,
    change,
    save,
    restoreName,
    settled,
    confirm,
  })
}

import { computed, reactive, ref } from 'vue'
import { $tenant } from '@/frame/requests/http'
import { createOnce } from '@/kit/requests/create-once'
import { listOf, listOrNone } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { reasonOf } from '@/kit/requests/save-failure'
import { alike, sameId, type Id } from '@/kit/values/ids'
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
 * The fields of a checklist, each stored as it is changed. The first one creates the checklist; those changed meanwhile
 * wait for its id. What could not be written is tried again with the next change.
 */
export function useChecklistFields(
  kind: EditorKind,
  stored: Partial<Checklist> | null,
  onCreated: () => void,
) {
  const checklist = reactive<Checklist>({ ...blank(), ...stored })
  const due = reactive(new Set<ChecklistField>())
  /** Texts that are being typed, as they were before. */
  const typed = reactive(new Map<ChecklistField, string>())
  const problem = ref('')
  const taken = ref('')
  let storedName = checklist.name
  /** The name under which the checklist may be stored although nobody said so. */
  let uncertain: string | null = null
  let running: Promise<void> | null = null

  const create = createOnce({
    // What holds one field and nothing else has been begun here, perhaps without an answer.
    find: async (chcklist: Partial<Checklist>) =>
      listOf<Checklist>(await $tenant.get('chcklistmasters?active=true')).filter((one) =>
        alike(one, { ...blank(), ...chcklist }, 'name', 'description', 'templatename', 'industry'),
      ),
    known: () => [],
    create: async (chcklist) =>
      (await $tenant.post<{ data: { id: Id } }>('chcklistmasters', { chcklist })).data.data,
    change: ({ id }, chcklist) => $tenant.patch(path`chcklistmasters/${id}`, { chcklist }),
  })

  const namesakes = async (name: string) =>
    listOrNone<Checklist>(await $tenant.get('validate_checklist_name/', { params: { checklist_name: name } }))

  /** Whether another checklist bears the name; one that this editor has created without an answer is its own. */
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

  /** Stores what has been changed; an empty name is none, and the former one stands there again. */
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

  /** Shows the stored name again where a taken one has left its field empty; answers whether it has. */
  function restoreName() {
    const isEmptied = Boolean(checklist.id && storedName && !checklist.name?.trim())
    if (isEmptied) checklist.name = storedName
    return isEmptied
  }

  /** Ends once no field is on its way any more. */
  const settled = async () => void (await running)

  /** Ends the work on the checklist: everything is stored, and in both editors also who has changed it last. */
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
    /** Said when another checklist bears the name. */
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

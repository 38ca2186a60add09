import { spanSeconds, type Span } from '@/helpdesk/services/service'
import { fingerprint } from '@/kit/forms/unsaved'
import { copyOf } from '@/kit/values/copy-of'
import { sameId, type Id } from '@/kit/values/ids'
import { isOff } from '@/kit/values/switches'
import type { FormLine } from '@/tasks/checklists/form-lines'
import { PLAN_FIELDS, type StoredPlan } from '@/tasks/plan/plan'
import { versionOf, type ChecklistTemplate } from '../template'

/** A task or subtask of a template as saved on the server. */
export interface StoredPart extends StoredPlan {
  id: Id
  name: string | null
  description: string | null
  active?: boolean | null
  form_name: string | null
  form_data: FormLine[] | null
  sla_response: number | string | null
  sla_response_timespan: Span | null
  sla_response_time?: number | null
  dependent_on: Id | null
}

export interface StoredTask extends StoredPart {
  subtask_template: StoredPart[] | null
}

/** A task or subtask being edited. Its id is 0 until it is saved. */
export interface Part extends Omit<StoredPart, 'dependent_on' | 'name'> {
  name: string
  /** Identifies the part, saved or not. */
  key: number
  /** The key of the part that this one depends on, or 0. */
  awaits: number
}

export interface Task extends Part {
  subtasks: Part[]
}

/** Whether a part depends on the part with this key, directly or indirectly. */
export function waitsFor(part: Part | undefined, key: number, all: readonly Part[]): boolean {
  const seen = new Set<Part>()
  for (let one = part; one && !seen.has(one); one = all.find((other) => other.key === one!.awaits)) {
    if (one.awaits === key) return true
    seen.add(one)
  }
  return false
}

let lastKey = 0

export const emptyPlan = (): StoredPlan => ({
  frequency: null,
  occurance: null,
  start_time: [],
  end_time: [],
  start_date: [],
  end_date: [],
  day_of_the_week: [],
  day_of_the_month: [],
})

export const newPart = (): Part => ({
  key: ++lastKey,
  id: 0,
  name: '',
  description: '',
  active: true,
  awaits: 0,
  ...emptyPlan(),
  form_name: '',
  form_data: [],
  sla_response: null,
  sla_response_timespan: null,
})

export const newTask = (): Task => ({ ...newPart(), subtasks: [] })

export const isInUse = ({ active }: Pick<StoredPart, 'active'>) => !isOff(active)

function editedParts(stored: readonly StoredPart[]): Part[] {
  const keys = new Map(stored.map(({ id }) => [String(id), ++lastKey]))
  return stored.map(({ dependent_on, name, ...part }) => ({
    ...part,
    name: name ?? '',
    key: keys.get(String(part.id))!,
    awaits: keys.get(String(dependent_on ?? '')) ?? 0,
  }))
}

/** Returns the active tasks with their active subtasks, ready to be edited. */
export function editedTasks(stored: readonly StoredTask[]): Task[] {
  const used = stored.filter(isInUse)
  return editedParts(used).map((part, place) => {
    const { subtask_template: subtasks, ...task } = part as Part & Pick<StoredTask, 'subtask_template'>
    void subtasks
    return { ...task, subtasks: editedParts((used[place]!.subtask_template ?? []).filter(isInUse)) }
  })
}

const alone = (part: Part | Task) => fingerprint({ ...part, subtasks: undefined })

/**
 * Updates the parts that the user has not edited to their latest saved state. Parts that a colleague has
 * inactivated become inactive here too.
 */
export function takeOver(parts: readonly (Part | Task)[], read: readonly Part[], now: readonly Part[]) {
  const findIn = <One extends Part>(list: readonly One[], id: Id | undefined) =>
    id ? list.find((one) => sameId(one.id, id)) : undefined
  for (const part of parts) {
    const [old, present] = [read, now].map((list) => findIn<Part | Task>(list, part.id))
    if (!old) continue
    if (!present) part.active = false
    else if (alone(part) === alone(old)) {
      const awaited = now.find(({ key }) => key === present.awaits)
      const awaits = findIn(parts, awaited?.id)?.key ?? 0
      Object.assign(
        part,
        { ...present, key: part.key, awaits },
        'subtasks' in part && { subtasks: part.subtasks },
      )
    }
    if ('subtasks' in part) takeOver(part.subtasks, subtasksOf(old), subtasksOf(present))
  }
}

const subtasksOf = (part?: Part | Task) => (part && 'subtasks' in part ? part.subtasks : [])

const isWritten = ({ name }: Part) => name.trim() !== ''

/** Returns the tasks and subtasks without the empty lines. */
export const writtenTasks = (tasks: readonly Task[]): Task[] =>
  tasks.filter(isWritten).map((task) => ({ ...task, subtasks: task.subtasks.filter(isWritten) }))

/** Returns the fields to save. `dependent_on` stays null until the other part has an id. */
export function partFields(part: Part, neighbours: readonly Part[]) {
  const { name, description, active, form_name, form_data, sla_response, sla_response_timespan } = part
  const plan = Object.fromEntries(PLAN_FIELDS.map((field) => [field, part[field]])) as unknown as StoredPlan
  const awaited = neighbours.find(({ key }) => key === part.awaits)
  return {
    name,
    description,
    active,
    ...plan,
    form_name,
    form_data,
    sla_response,
    sla_response_timespan,
    sla_response_time: sla_response ? spanSeconds(sla_response, sla_response_timespan) : null,
    dependent_on: awaited?.id || null,
  }
}

/** Copies the schedule of a task to a named subtask that has none. */
export function inheritPlan(subtask: Part, task: Part) {
  if (!subtask.name.trim() || subtask.frequency) return
  for (const field of PLAN_FIELDS) Object.assign(subtask, { [field]: copyOf(task[field]) })
}

/** Returns the version after a save: 1 for a new template, one more if tasks or subtasks are added. */
export function templateVersion(loaded: number, mode: 'add' | 'edit', tasks: readonly Task[]): number {
  const isRaised =
    mode === 'add' ||
    tasks.some(({ id, subtasks }) => sameId(id, 0) || subtasks.some((one) => sameId(one.id, 0)))
  return isRaised ? loaded + 1 : loaded
}

/**
 * Returns a function that returns the version to save. Retries raise it only once, even if some tasks have
 * been saved since.
 */
export function versionCounter(mode: 'add' | 'edit', tasks: () => readonly Task[]) {
  /** The version before the first attempt to save. */
  let loaded: number | undefined
  let isRaised = false
  return (now?: ChecklistTemplate) => {
    loaded ??= now ? versionOf(now) : 0
    isRaised ||= templateVersion(0, mode, writtenTasks(tasks())) > 0
    return loaded + Number(isRaised)
  }
}

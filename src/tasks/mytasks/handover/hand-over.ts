import { $tenant } from '@/frame/http'
import { session } from '@/frame/session'
import { runChain, type Step } from '@/kit/requests/chain'
import { path } from '@/kit/requests/path'
import { changeShared } from '@/kit/requests/shared-record'
import { isBlank, sameId, toIds, type Id } from '@/kit/values/ids'
import type { DaysOff } from '../../plan/days-off'
import { clearTriggers, readDefinition, type Definition } from '../closing/definition'
import { followingWork, nextPoster, type NewOccurrence } from '../closing/post-next'
import { notesStored } from '../items/notes'
import { readWork, whyNotOpen } from '../items/stored-work'
import { nameOfItem, type TaskItem } from '../items/task-item'

/** For this time, or with the whole assignment. */
export type HandOverMode = 'only_one' | 'transfertask'

export interface HandOver {
  item: TaskItem
  /** Who does it from now on. */
  to: Id
  departments: readonly Id[]
  mode: HandOverMode
}

/** The people of a definition after somebody has taken the place of the signed-in user. */
export function peopleAfter({ assignes, department_list }: Definition, to: Id, departments: readonly Id[]) {
  const user = session.text('USER_ID')
  const unique = (ids: readonly Id[]) =>
    ids.filter((id, index) => ids.findIndex((other) => sameId(other, id)) === index)
  return {
    assignes: unique([...toIds(assignes).filter((id) => !sameId(id, user) && !sameId(id, to)), to]),
    department_list: unique([...toIds(department_list), ...departments]),
  }
}

/**
 * Hands work to another user. Handed over once, it leaves the schedule with its holder, whose next occurrence is made at
 * once; otherwise the other user takes his place. `ended` gets the holder's next occurrence.
 */
export async function handOver(
  { item: given, to, departments, mode }: HandOver,
  daysOff: DaysOff,
  ended: (next: NewOccurrence | null) => unknown,
  /** The calendar names the entity too; the tabbed list leaves the assignment as it is. */
  { namesEntity = false, followsUp = true } = {},
): Promise<boolean> {
  const item = { ...given }
  const user = session.text('USER_ID')
  const entity = session.text('ENTITY_ID')
  const name = nameOfItem(item)
  const address = path`assigned_tasks/${item.id}`
  const cameOnce = Number(item.switch_task_flags) === 1
  const isSubtask = !isBlank(item.subtask_id)
  const post = nextPoster()
  let next: NewOccurrence | null = null

  const steps: Step[] = [
    {
      failure: `${name} was not handed over.`,
      run: () =>
        changeShared({
          read: () => readWork(item.id),
          obstacle: (stored) => whyNotOpen(stored, item),
          write: () =>
            $tenant.post('reassigned_tasks', {
              // The history has the two ids in each other's field.
              reassigned_task: {
                checklist_tasks_id: item.checklist_id,
                checklist_id: item.task_id,
                checklist_subtasks_id: item.subtask_id ?? 0,
                assign_from: item.users_id,
                assign_to: to,
                created_by: user,
                entity,
              },
            }),
        }),
    },
    {
      failure: `${name} was not handed over.`,
      // Whoever has handed it over can change it no longer.
      isStored: async () => sameId((await readWork(item.id)).users_id, to),
      async run() {
        await $tenant.put(address, {
          assigned__tasks: {
            status: 'reassigned',
            updated_by_id: user,
            users_id: to,
            // What came for one time only makes no work for its next holder either.
            switch_task_flags: mode === 'only_one' || cameOnce ? 1 : 0,
            ...(namesEntity && { entity }),
          },
        })
      },
    },
    {
      failure: `${name} is handed over.`,
      // Nobody hands it over twice, whatever becomes of the rest.
      run() {
        given.users_id = to
        notesStored(given)
      },
    },
  ]

  if (followsUp && mode === 'only_one') {
    const failure = `${name} is handed over, but your own next date is missing.`
    let definition: Definition
    steps.push(
      { failure, run: async () => (definition = await readDefinition(item)) },
      { failure, run: () => clearTriggers(item) },
      {
        failure,
        async run() {
          const { active } = await readDefinition(item)
          next = followingWork(item, { ...definition, active }, daysOff)
          if (next) await post(next)
        },
      },
    )
  } else if (followsUp && !cameOnce) {
    const failure = `${name} is handed over, but its assignment has not changed.`
    const replace = async (work: TaskItem, address: string, wrapper: string) =>
      $tenant.put(address, { [wrapper]: peopleAfter(await readDefinition(work), to, departments) })
    steps.push({
      failure,
      run: () =>
        replace({ ...item, subtask_id: null }, path`chcklist_tasks/${item.task_id}`, 'chcklist_tasks'),
    })
    if (isSubtask)
      steps.push({
        failure,
        run: () => replace(item, path`chcklist_subtasks/${item.subtask_id}`, 'chcklist_sub_tasks'),
      })
  }
  return runChain([...steps, { failure: `${name} is handed over.`, run: () => ended(next) }], address)
}

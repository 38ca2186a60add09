import { pageClient } from '@/frame/http'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'
import { checklistCopy } from './checklist-copy'
import { mapsubtask, taskRows, templateIn, type SubtaskRow, type TaskRow, type Template } from './copy-rows'
import { tenantService } from './tenant-service'

/** The page of the library, from which requests go to the bare origin. */
const LIBRARY = '/templatelibrary'

/**
 * Copies a checklist of the library as it is. `run` rejects at a step that fails; called again it goes on from there. It
 * answers whether the copy is complete.
 */
export function adoption(chk_id: Id) {
  const client = pageClient(LIBRARY)
  const copy = checklistCopy(tenantService(client, 'tapi/'))
  let template: Template
  let tasks: TaskRow[]
  let subtasks: SubtaskRow[]

  const steps = [
    async () => {
      template = templateIn(await client.get(`api/${path`adopt/${chk_id}/adopt`}`))
      tasks = taskRows(template)
    },
    // Nothing is begun before the tenant has answered as well.
    () => client.get('tapi/users'),
    () => {
      const { name, description, template: type, industry, process } = template
      return copy.savechecklists({ name, description, template: type, industry, process })
    },
    () => copy.savetasks(tasks),
    () => (subtasks = mapsubtask(template, tasks)),
    () => copy.savesubtasks(subtasks),
  ]
  let taken = 0
  let isStopped = false
  let running: Promise<boolean> = Promise.resolve(false)

  async function goOn() {
    for (; taken < steps.length && !isStopped; taken++) await steps[taken]!()
    return !isStopped
  }

  const run = () => (running = goOn())

  /** Gives the copy up: what is being written comes to its end first. */
  async function delete_tasks() {
    isStopped = true
    await running.catch(() => {})
    await copy.delete_tasks()
  }

  return { run, delete_tasks }
}

import { pageClient } from '@/frame/http'
import { path } from '@/kit/requests/path'
import { rowService } from '@/kit/requests/row-service'
import type { Id } from '@/kit/values/ids'
import { checklistCopy } from './checklist-copy'
import { mapsubtask, taskRows, templateIn, type SubtaskRow, type TaskRow, type Template } from './copy-rows'

/** The page of the library, from which requests go to the bare origin. */
const LIBRARY = '/templatelibrary'

/** Copies a checklist of the library as it is. When a step of `run` fails, the next call goes on from there. */
export function adoption(chk_id: Id) {
  let isStopped = false
  const client = pageClient(LIBRARY)
  client.interceptors.request.use((config) => {
    if (isStopped) throw new Error('The copy has been given up')
    return config
  })
  const copy = checklistCopy(rowService(client, 'tapi/'))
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
  let running = Promise.resolve()

  async function goOn() {
    for (; taken < steps.length; taken++) await steps[taken]!()
  }

  const run = () => (running = goOn())

  /** Gives the copy up, once the requests under way have been answered: one of them may begin the checklist. */
  async function delete_tasks() {
    isStopped = true
    await running.catch(() => {})
    isStopped = false
    await copy.delete_tasks()
  }

  return { run, delete_tasks }
}

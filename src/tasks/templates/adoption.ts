import { pageClient } from '@/frame/requests/http'
import { path } from '@/kit/requests/path'
import { rowService } from '@/kit/requests/row-service'
import type { Id } from '@/kit/values/ids'
import { checklistCopy } from './checklist-copy'
import { mapsubtask, taskRows, templateIn, type SubtaskRow, type TaskRow, type Template } from './copy-rows'
import { copySteps } from './copy-steps'

/** The page of the library. Its requests name their service ("api/" or "tapi/") in the address. */
const LIBRARY = '/templatelibrary'

/** Returns functions that copy a checklist of the library unchanged, and remove an unfinished copy. */
export function adoption(chk_id: Id) {
  const client = pageClient(LIBRARY)
  const copy = checklistCopy(rowService(client, 'tapi/'))
  let template: Template
  let tasks: TaskRow[]
  let subtasks: SubtaskRow[]

  return copySteps(client, {
    steps: [
      async () => {
        template = templateIn(await client.get(`api/${path`adopt/${chk_id}/adopt`}`))
        tasks = taskRows(template)
      },
      // Make sure that the tenant responds before anything is created.
      () => client.get('tapi/users'),
      () => {
        const { name, description, template: type, industry, process } = template
        return copy.savechecklists({ name, description, template: type, industry, process })
      },
      () => copy.savetasks(tasks),
      () => (subtasks = mapsubtask(template, tasks)),
      () => copy.savesubtasks(subtasks),
    ],
    takeBack: copy.delete_tasks,
  })
}

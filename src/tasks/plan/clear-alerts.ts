import { $tenant } from '@/frame/requests/http'
import { path } from '@/kit/requests/path'
import { ifFound } from '@/kit/requests/rejections'
import { isBlank, type Id } from '@/kit/values/ids'

interface Part {
  task: Id
  subtask?: Id | null
}

/** Turns off the alerts that are waiting. The server may answer 404 if there are none. */
const clear = (address: string) => ifFound($tenant.get(address))

/** Turns off the alerts about a person's work on a task or subtask. */
export const clearAlerts = ({ task, subtask }: Part, person: Id) =>
  clear(
    isBlank(subtask)
      ? path`esclationtriggerupdate/${task}/${person}/onlytsk`
      : path`esclationtriggerupdate/${task}/${subtask}/${person}/onlysubtsk`,
  )

/** Turns off the alerts about a task or subtask of a case. */
export const clearCaseAlerts = ({ task, subtask }: Part, instance: Id) =>
  clear(
    isBlank(subtask)
      ? path`esclationtriggerupdate/${task}/${instance}/onlytskcase`
      : path`esclationtriggerupdate/${task}/${subtask}/${instance}/onlysubtskcase`,
  )

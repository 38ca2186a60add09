import { $tenant } from '@/frame/http'
import { session } from '@/frame/session'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'
import type { Audience, Frequency } from '../survey'

export interface Publication {
  department_ids: Id[]
  users: Id[]
  frequency: Frequency
  /** Whether those asked see the results. */
  view: boolean
  flag: Audience
}

/** Publishes a survey to users, who get it by mail. */
export const publish = (survey: Id, publication: Publication) =>
  $tenant.put(
    path`surveys/${survey}`,
    { survey: { publish: true, ...publication, created_by: session.text('USER_ID') } },
    { params: { mail_flag: true } },
  )

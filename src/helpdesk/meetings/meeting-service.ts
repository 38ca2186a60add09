/*
 * Provides the category and service under which tickets from meetings are filed. It first asks the
 * backend which of the two the entity already has, then reads the known ones and creates the
 * others. The category is settled first, because a new service has to refer to its id.
 */
import { $tenant } from '@/frame/requests/http'
import type { Origin } from '@/frame/session/origin'
import { rowsOrNone } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'
import type { ListedService } from '../tickets/ticket-form'

export interface MeetingService {
  category: { id: Id; department: Id | null }
  service: ListedService
}

/** The name of the service. */
export const MEETING_SERVICE = 'Minutes Of Meeting'

/**
 * 24 × 60 × 60 = 86,400 seconds, the same span that the service below also states as "1" and
 * "days".
 */
const DAY = 86_400

/** Returns the service for the tickets of all meetings, and creates it if there is none yet. */
export async function getTicketDatas(
  departments: readonly Id[],
  people: readonly Id[],
  { entity, user }: Origin,
): Promise<MeetingService> {
  // Either id can be missing by itself. If there is no record at all, `known` is undefined and
  // both parts are created.
  const [known] = await rowsOrNone<{ service_id: Id | null; service_category_id: Id | null }>(
    $tenant.get(path`get_TicketMeeting_Id?entity_id=${entity}`),
  )
  const one = async <Stored>(answer: Promise<{ data: { data: Stored } }>) => (await answer).data.data

  // A new category holds just the first of the departments, or null if the list is empty, whereas
  // a new service gets them all.
  const category = await one<MeetingService['category']>(
    known?.service_category_id
      ? $tenant.get(path`service_category/${known.service_category_id}`)
      : $tenant.post('service_category', {
          service_category: { name: 'Meeting', entity, department_id: departments[0] ?? null },
        }),
  )
  if (known?.service_id)
    return { category, service: await one<ListedService>($tenant.get(path`service/${known.service_id}`)) }

  const service = {
    name: MEETING_SERVICE,
    department_ids: [...departments],
    person_incharge: [...people],
    secondary_users: [Number(user)],
    service_category_id: category.id,
    sl_resolution: '1',
    sl_resolution_timespan: 'days' as const,
    sla_reslove_tme: DAY,
    sl_response: '1',
    sl_response_timespan: 'days' as const,
    sla_response_tme: DAY,
    cat_assgn: false,
    assign_type: false,
    master_template_id: 0,
    user_flag: true,
    entity,
  }
  // Only the id is taken from the answer. The rest of the returned service is what was sent, with
  // `subdepartment_ids` added as null.
  const { id } = await one<{ id: Id }>($tenant.post('service', { service }))
  return { category, service: { ...service, subdepartment_ids: null, id } }
}

import { syncReportRows } from '@/analytics/report-sync'
import { $tenant } from '@/frame/requests/http'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { sameValues, type Id } from '@/kit/values/ids'
import { changeVisit } from '../actions/write-visit'
import type { visitBody, VisitStatus } from '../visit'

type VisitBody = Omit<ReturnType<typeof visitBody>, 'created_by'> & { created_by: Id }

async function findVisits(sent: VisitBody) {
  const answer = await $tenant.get('clientvisits', { params: { active: true, entity_id: sent.entity } })
  return listOf<VisitBody & { id: Id }>(answer).filter((row) =>
    sameValues(
      row,
      sent,
      'created_by',
      'company',
      'name',
      'sat_date',
      'in_time',
      'assign_tome',
      'assign_to_team_member',
    ),
  )
}

/** Returns a function that saves a new visit. Retries do not add a second one. */
export function visitAdder(status: VisitStatus) {
  const create = createOnce({
    find: findVisits,
    // No older visit can match, because no one makes the same visit twice at the same time.
    known: () => [],
    async create(visit: VisitBody): Promise<{ id: Id }> {
      const clientvisits = { ...visit, status, active: true }
      return (await $tenant.post('clientvisits', { clientvisits })).data.data
    },
    change: ({ id }, visit) => changeVisit(id, visit),
  })
  return async (visit: VisitBody) => syncReportRows('Visit', (await create(visit)).id)
}

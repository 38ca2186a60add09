import { syncReportRows } from '@/analytics/report-sync'
import { $tenant } from '@/frame/requests/http'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { foundOrNone } from '@/kit/requests/rejections'
import { utcToday } from '@/kit/values/dates'
import { sameValues, type Id } from '@/kit/values/ids'
import { changeVisit } from '../actions/write-visit'
import type { visitBody, VisitStatus } from '../visit'

type VisitBody = Omit<ReturnType<typeof visitBody>, 'created_by'> & { created_by: Id }

const readVisits = async (entity: string) =>
  listOf<VisitBody & { id: Id }>(
    await $tenant.get('clientvisits', { params: { active: true, entity_id: entity } }),
  )

const findVisits = async (sent: VisitBody) =>
  (await readVisits(sent.entity)).filter((row) =>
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

/**
 * Updates a logged visit that may have been saved before the page was reloaded. Returns whether it was. The start
 * time includes seconds, so it identifies a visit of the same day. The other fields may have been corrected since.
 */
export async function updateLogged(visit: VisitBody): Promise<boolean> {
  const visits = (await foundOrNone(readVisits(visit.entity))) ?? []
  const days = [utcToday(), visit.sat_date]
  const found = visits.findLast(
    (row) => sameValues(row, visit, 'created_by', 'in_time') && days.includes(row.sat_date),
  )
  if (!found) return false
  await changeVisit(found.id, visit)
  await syncReportRows('Visit', found.id)
  return true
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

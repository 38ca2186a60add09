import { syncReportRows } from '@/analytics/report-sync'
import { $tenant } from '@/frame/http'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { sameId, type Id } from '@/kit/values/ids'
import { changeVisit } from '../actions/write-visit'
import type { visitBody, VisitStatus } from '../visit'

type VisitBody = Omit<ReturnType<typeof visitBody>, 'created_by'> & { created_by: Id }

/** Nobody plans two visits to the same place for the same moment. */
async function findVisit(sent: VisitBody) {
  const answer = await $tenant.get('clientvisits', { params: { active: true, entity_id: sent.entity } })
  return listOf<VisitBody & { id: Id }>(answer).find(
    (row) =>
      sameId(row.created_by, sent.created_by) &&
      (['company', 'name', 'sat_date', 'in_time'] as const).every((field) => sameId(row[field], sent[field])),
  )
}

/** Stores one new visit, however often its user has to try. */
export function visitAdder(status: VisitStatus) {
  const create = createOnce(findVisit, async (visit: VisitBody) => {
    const { data } = await $tenant.post('clientvisits', { clientvisits: { ...visit, status, active: true } })
    return data.data as { id: Id }
  })
  return async (visit: VisitBody) => {
    const { record, isNew } = await create(visit)
    if (!isNew) await changeVisit(record.id, visit)
    syncReportRows('Visit', record.id)
  }
}

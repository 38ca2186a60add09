import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { listOf } from '@/kit/requests/list-of'
import { sameId, type Id } from '@/kit/values/ids'
import type { StoredKpi } from './kpi'

const readKpis = async (active: boolean) => {
  const params = { active, entity_id: session.text('ENTITY_ID') }
  return listOf<StoredKpi>(await $tenant.get('tbl_kpi_additions_filters', { params }))
}

/** Loads one KPI, active or not. The server has no request for a single KPI, so the lists are searched. */
export async function readKpi(id: Id): Promise<StoredKpi> {
  const isAsked = (kpi: StoredKpi) => sameId(kpi.id, id)
  const kpi = (await readKpis(true)).find(isAsked) ?? (await readKpis(false)).find(isAsked)
  if (!kpi) throw new Error(`There is no KPI ${id}`)
  return kpi
}

import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import type { Named } from '../sheets/named-records'
import type { KpiLookups } from './kpi-upload'

/** What the rows of a workbook are compared with. */
export async function readKpiLookups(): Promise<KpiLookups> {
  const read = async <Row>(table: string) =>
    listOf<Row>(await $tenant.get(path`${table}?active=true&entity_id=${session.text('ENTITY_ID')}`))
  const [departments, subdepartments, units, types, kpis] = await Promise.all([
    read<Named>('department'),
    read<Named>('subdepartment'),
    read<Named>('uom'),
    read<Named>('kpi_type'),
    read<{ kpi_name: string | null }>('tbl_kpi_additions'),
  ])
  return { departments, subdepartments, units, types, names: kpis.map(({ kpi_name }) => kpi_name ?? '') }
}

/** Stores all KPIs or none. */
export function uploadKpis(records: object[]) {
  const user = session.text('USER_ID')
  const shared = { created_by: user, updated_by: user, entity: session.text('ENTITY_ID') }
  return $tenant.post('tbl_kpi_additions_upload', {
    tbl_kpi_addition: records.map((record) => ({ ...record, ...shared })),
  })
}

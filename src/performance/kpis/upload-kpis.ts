import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { notSaved } from '@/kit/requests/partly-saved'
import { rowsOrNone } from '@/kit/requests/list-of'
import { isNotFound } from '@/kit/requests/rejections'
import { path } from '@/kit/requests/path'
import { sendAll } from '@/kit/requests/send-all'
import { PartlySavedError } from '@/kit/requests/save-failure'
import type { Named } from '@/frame/masters/named-records'
import { blankKpi, kpiBody } from './kpi'
import type { KpiLookups, UploadedKpi } from './kpi-upload'

/** Loads the names of existing KPIs, and the records that an uploaded sheet refers to by name. */
export async function readKpiLookups(): Promise<KpiLookups> {
  const read = <Row>(table: string) =>
    rowsOrNone<Row>($tenant.get(path`${table}?active=true&entity_id=${session.text('ENTITY_ID')}`))
  const [departments, subdepartments, units, types, kpis] = await Promise.all([
    read<Named>('department'),
    read<Named>('subdepartment'),
    read<Named>('uom'),
    read<Named>('kpi_type'),
    read<{ kpi_name: string | null }>('tbl_kpi_additions'),
  ])
  return { departments, subdepartments, units, types, names: kpis.map(({ kpi_name }) => kpi_name ?? '') }
}

/** Saves all KPIs or none. If the server does not support this, it saves them one by one. */
export async function uploadKpis(records: UploadedKpi[]) {
  const user = session.text('USER_ID')
  const shared = { created_by: user, updated_by: user, entity: session.text('ENTITY_ID') }
  try {
    await $tenant.post('tbl_kpi_additions_upload', {
      tbl_kpi_addition: records.map((record) => ({ ...record, ...shared })),
    })
  } catch (error) {
    if (!isNotFound(error)) throw error
    await addOneByOne(records)
  }
}

async function addOneByOne(records: UploadedKpi[]) {
  // Created in advance, because the user may switch to another entity while they are sent.
  const bodies = records.map((record) => ({
    ...kpiBody(Object.assign(blankKpi(), record), false),
    ...(record.age_variance_formula ? { age_variance_formula: record.age_variance_formula } : {}),
  }))
  const { done, failed } = await sendAll(
    records,
    (_, index) => $tenant.post('tbl_kpi_additions', { tbl_kpi_addition: bodies[index] }),
    { atOnce: 1 },
  )
  if (!failed[0]) return
  if (!done.length) throw failed[0].error
  const stored = done.map(({ item }) => item.kpi_name).join(', ')
  const { message } = notSaved(failed, ({ kpi_name }) => kpi_name)
  throw new PartlySavedError(
    `Saved: ${stored}. Remove these from the workbook before you try again. ${message}`,
  )
}

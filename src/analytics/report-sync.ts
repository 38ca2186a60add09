import { $tenant, asReceived } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { logFailure } from '@/kit/requests/log'
import type { Id } from '@/kit/values/ids'
import {
  analyticsName,
  formBody,
  reportBody,
  reportKinds,
  type AnsweredForm,
  type ReportAnswer,
  type ReportKind,
} from './report-rows'

// The analytics service keeps a copy of the report rows. These functions update it after a record has been
// saved. No one waits for them: the user may have left the page, and errors are only logged.

const scope = () => ({ entity_id: session.text('ENTITY_ID'), sub_domain: `cmp_${session.text('domain')}` })
const nameHere = () => analyticsName(session.text('domain'), session.text('entity_name'))

/** Updates the report rows of a record. An empty report is only sent if `always` is set. */
export function syncReportRows(kind: ReportKind, id: Id, always = false): void {
  const { read, parameter } = reportKinds[kind]
  const name = nameHere()
  const sync = async () => {
    const { data: report } = await $tenant.get<ReportAnswer>(read, {
      ...asReceived,
      params: { ...scope(), [parameter]: id },
    })
    if (report.data.length > 0 || always)
      await $tenant.post('update_sync_datas', reportBody(kind, id, report, name))
  }
  sync().catch((error) => logFailure(`Report rows, ${kind}`, error))
}

export function syncFormRows(formId: Id): void {
  const name = nameHere()
  const email = session.text('USER_EMAIL')
  const sync = async () => {
    const { data } = await $tenant.get<{ data: AnsweredForm[] }>('get_form_master_vitalscope_byFormID', {
      ...asReceived,
      params: { ...scope(), form_id: formId },
    })
    const [form] = data.data
    if (form) await $tenant.post('form_master_sync_add', formBody(form, name, email))
  }
  sync().catch((error) => logFailure('Report rows of a form', error))
}

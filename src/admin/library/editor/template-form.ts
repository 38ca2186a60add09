import { session } from '@/frame/session/session'
import { now } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'
import { isOn } from '@/kit/values/switches'
import type { Kind } from '../cards/questions'
import type { ChecklistTemplate, KpiTemplate, Template, TicketTemplate } from '../template'
import type { Viewer } from '../viewer'

export type Mode = 'add' | 'edit' | 'view'

/** The fields that the forms of checklists, KPIs and tickets have in common. */
export interface Tags {
  industry_id_mutiple: Id[]
  kpi_process_id: Id[]
  image_id: Id | null
  currency_type: string | null
  amount: number | string | null
}

export interface ChecklistForm extends Tags {
  name: string
  description: string
  template: ChecklistTemplate['template']
}

export interface KpiForm extends Tags {
  kpi_name: string
  kpi_description: string
  kpi_measures: string
  kpi_role_id: Id[]
}

export interface TicketForm extends Tags, Pick<TicketTemplate, 'service_category' | 'assign_type'> {
  name: string
  description: string
  sl_response: TicketTemplate['sl_response']
  sl_response_timespan: string | null
  sl_resolution: TicketTemplate['sl_resolution']
  sl_resolution_timespan: string | null
}

const tagsOf = (template?: Partial<ChecklistTemplate>): Tags => ({
  industry_id_mutiple: template?.industry_id_mutiple ?? [],
  kpi_process_id: template?.kpi_process_id ?? [],
  image_id: template?.image_id ?? null,
  currency_type: template?.currency_type ?? null,
  amount: template?.amount ?? null,
})

export const checklistForm = (template?: ChecklistTemplate): ChecklistForm => ({
  name: template?.name ?? '',
  description: template?.description ?? '',
  template: template?.template ?? null,
  ...tagsOf(template),
})

export const kpiForm = (template?: KpiTemplate): KpiForm => ({
  kpi_name: template?.kpi_name ?? '',
  kpi_description: template?.kpi_description ?? '',
  kpi_measures: template?.kpi_measures ?? '',
  kpi_role_id: template?.kpi_role_id ?? [],
  ...tagsOf(template as Partial<ChecklistTemplate>),
})

export const ticketForm = (template?: TicketTemplate): TicketForm => ({
  name: template?.name ?? '',
  description: template?.description ?? '',
  service_category: template?.service_category ?? null,
  sl_response: template?.sl_response ?? null,
  sl_response_timespan: template?.sl_response_timespan ?? null,
  sl_resolution: template?.sl_resolution ?? null,
  sl_resolution_timespan: template?.sl_resolution_timespan ?? null,
  assign_type: template?.assign_type ?? false,
  ...tagsOf(template as Partial<ChecklistTemplate>),
})

/**
 * Returns the approval fields of a template. What administrators add is approved immediately. Editing a
 * template does not change whether it is approved.
 */
const approvalFields = (
  { isAdministrator }: Pick<Viewer, 'isAdministrator'>,
  user: string,
  moment: string,
  stored?: Pick<Template, 'approval'>,
) => ({
  approval: stored ? isOn(stored.approval) : isAdministrator,
  approval_by: isAdministrator ? user : '',
  approval_date_time: isAdministrator ? moment : '',
})

/** Returns the fields that are saved with every template: its approval, and who added or changed it. */
export function stampOf(who: Viewer, stored?: Template) {
  const user = session.text('USER_ID')
  return {
    ...approvalFields(who, user, now(), stored),
    ...(stored ? { updated_by: user } : { created_by: user }),
  }
}

/** The name, product code and messages of each kind of template. */
export const kinds = {
  checklist: {
    one: 'Checklist',
    product_code: 'MIROVANE_CHCK',
    added: 'Checklist Added Successfullfly!',
    changed: 'Checklist Updated Successfully!',
  },
  kpilist: {
    one: 'KPI',
    product_code: 'MIROVANE_PMS',
    added: 'KPI added Successfully!',
    changed: 'KPI updated Successfully!',
  },
  tickets: {
    one: 'Ticket',
    product_code: 'MIROVANE_TKT',
    added: 'Ticket added Successfully!',
    changed: 'Ticket updated Successfully!',
  },
} as const satisfies Record<Kind, object>

/** Returns the message to show after a save. A new template may still need approval. */
export function savedText(kind: Kind, isNew: boolean, approval: unknown): string {
  const { one, added, changed } = kinds[kind]
  if (!isNew) return changed
  return isOn(approval) ? added : `${one} created and sent for Approval`
}

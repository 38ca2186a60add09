import type { ChecklistType } from '@/tasks/checklists/checklist'
import { dayjs, STORED_DATE } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'
import { isOn } from '@/kit/values/switches'

/** The fields that all kinds of templates have in common. */
export interface Template {
  id: Id
  name?: string | null
  description?: string | null
  image_id?: Id | null
  currency_type?: string | null
  amount?: number | string | null
  approval?: boolean | null
  inserted_at?: string | null
}

interface Tagged extends Template {
  industry_id_mutiple: Id[] | null
  kpi_process_id: Id[] | null
}

export interface ChecklistTemplate extends Tagged {
  template: ChecklistType | null
  version: number | string | null
  /** Some templates have a single industry and process instead of several. */
  industry_id?: Id | null
  process_id?: Id | null
  industry?: string | null
  task_template?: { active: boolean }[] | null
}

export interface KpiTemplate extends Tagged {
  kpi_name: string | null
  kpi_description: string | null
  kpi_measures: string | null
  kpi_type?: string | null
  kpi_industry?: Id | null
  kpi_role_id: Id[] | null
}

export interface TicketTemplate extends Tagged {
  service_category: Id | null
  sl_response: number | string | null
  sl_response_timespan: string | null
  sl_resolution: number | string | null
  sl_resolution_timespan: string | null
  assign_type: boolean | null
}

export interface MeetingTemplate extends Template {
  law: string | null
  applicable: string | null
  country: string | null
  frequency: string | null
  provision: string | null
  notice_days: number | string | null
  corrum: string | null
}

type AnyTemplate = Template &
  Partial<Pick<KpiTemplate, 'kpi_name' | 'kpi_description' | 'kpi_industry' | 'industry_id_mutiple'>> &
  Pick<ChecklistTemplate, 'industry_id'>

/** Whether a template has an industry. Tenants see only templates of their own industries. */
export const hasIndustry = ({ industry_id, kpi_industry, industry_id_mutiple }: AnyTemplate) =>
  [industry_id, kpi_industry, industry_id_mutiple].flat().some(Boolean)

export const titleOf = ({ kpi_name, name }: AnyTemplate) => kpi_name ?? name ?? ''
export const textOf = ({ kpi_description, description }: AnyTemplate) => kpi_description ?? description ?? ''
export const priceOf = ({ currency_type, amount }: Template) => `${currency_type ?? ''}${amount || 0}`

/** Returns the version. A missing version counts as 1. */
export const versionOf = ({ version }: { version?: number | string | null }) => Number(version) || 1

/** Returns the number of active tasks. */
export const taskCount = ({ task_template }: ChecklistTemplate) =>
  (task_template ?? []).filter(({ active }) => isOn(active)).length

/** Whether the platform owner still has to approve the template. */
export const isPending = ({ approval }: Template) => !isOn(approval)

const DAYS_NEW = 7
/** Whether a template was added within the last week. */
export const isNew = ({ inserted_at }: Template, today: string) =>
  Boolean(inserted_at) && today <= dayjs(inserted_at).add(DAYS_NEW, 'day').format(STORED_DATE)

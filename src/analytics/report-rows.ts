import type { Id } from '@/kit/values/ids'

/** The rows of a report. The client passes them on unchanged. */
export interface ReportAnswer {
  data: Record<string, unknown>[]
  count: { count: number; max_date: string | null }[]
}

/** The kinds of records in reports: where their rows come from, and their names in the analytics service. */
export const reportKinds = {
  Checklist: {
    table: 'chk_dataset_sync',
    read: 'checklist_tasks_report_vitalscope_getby_checklistId',
    parameter: 'task_id',
  },
  Tickets: {
    table: 'tkt_dataset_sync',
    read: 'tickets_report_vitalscope_getby_ticketId',
    parameter: 'tkt_id',
  },
  Walkin: {
    table: 'wlkin_dataset_sync',
    read: 'walkins_report_vitalscope_getby_walkinId',
    parameter: 'wlk_id',
  },
  Visit: {
    table: 'visit_dataset_sync',
    read: 'visits_report_vitalscope_getby_visitId',
    parameter: 'visit_id',
  },
} as const

export type ReportKind = keyof typeof reportKinds

/** Returns the name of an entity in the analytics service. Only the entity's own part is in lower case. */
export const analyticsName = (domain: string, entity: string) =>
  `${domain}_${entity.replaceAll(' ', '_').toLowerCase()}`

export function reportBody(kind: ReportKind, id: Id, { data, count }: ReportAnswer, sub_domain: string) {
  const ids: Partial<Record<ReportKind, unknown>> = { Tickets: data[0]?.tkt_id, Walkin: `W-${id}` }
  return {
    dataset: data,
    sub_domain,
    flag: kind,
    table_name: reportKinds[kind].table,
    count: count[0]?.count,
    max_date: count[0]?.max_date,
    id: kind in ids ? ids[kind] : id,
  }
}

/** A form designed by an organisation, with all answers so far. */
export interface AnsweredForm {
  id: Id
  form_name: string
  form_question: { question_id: Id; question: string }[]
  /** Answers by the id of their question, with who gave them and when. */
  completed_form_data: Record<string, unknown>[]
}

export function formBody(form: AnsweredForm, sub_domain: string, email: string) {
  const columnOf = new Map(
    form.form_question.map(({ question_id, question }) => [
      String(question_id),
      question.replaceAll(' ', '_'),
    ]),
  )
  const dataset = form.completed_form_data.flatMap((answers) => {
    const cells = Object.entries(answers).filter(([key]) => columnOf.has(key))
    if (cells.length === 0) return []
    const { updated_by, updated_at, updated_time } = answers
    return {
      ...Object.fromEntries(cells.map(([key, answer]) => [columnOf.get(key)!, answer])),
      count: 1,
      form_id: form.id,
      updated_by,
      updated_at,
      updated_time,
    }
  })
  return {
    flag: 'Form Master Update',
    table_name: form.form_name.replaceAll(' ', '_'),
    dataset,
    count: dataset.length,
    column_dataset: { insertId: null, max_date: null, definition: definitionOf(dataset[0] ?? {}), email },
    sub_domain,
  }
}

const definitionOf = (row: object) =>
  Object.fromEntries(
    Object.entries(row).map(([name, value]) => [
      name,
      { data_type: dataType(value), original: name, business_name: name },
    ]),
  )

function dataType(value: unknown): string {
  const type = typeof value
  if (type === 'number') return 'integer'
  return type === 'string' || type === 'boolean' ? type : 'object'
}

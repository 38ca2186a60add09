import { isBlank, type Id } from '@/kit/values/ids'

export type Span = 'mins' | 'hrs' | 'days'

export const spans: { title: string; value: Span }[] = [
  { title: 'Minutes', value: 'mins' },
  { title: 'Hours', value: 'hrs' },
  { title: 'Days', value: 'days' },
]

/** The fields of the form for a service. */
export interface ServiceForm {
  name: string
  service_category_id: Id | null
  department_ids: Id[]
  subdepartment_ids: Id[]
  person_incharge: Id[]
  secondary_users: Id[]
  sl_response: string | number | null
  sl_response_timespan: Span | null
  sl_resolution: string | number | null
  sl_resolution_timespan: Span | null
  /** Whether tickets are assigned automatically. */
  assign_type: boolean
  cat_assgn: boolean
}

export type StoredService = { [Key in keyof ServiceForm]: ServiceForm[Key] | null }

export const newService = (): ServiceForm => ({
  name: '',
  service_category_id: null,
  department_ids: [],
  subdepartment_ids: [],
  person_incharge: [],
  secondary_users: [],
  sl_response: null,
  sl_response_timespan: null,
  sl_resolution: null,
  sl_resolution_timespan: null,
  assign_type: false,
  cat_assgn: false,
})

const SECONDS: Record<Span, number> = { mins: 60, hrs: 3600, days: 86_400 }

/** Returns a time limit in seconds: 0 without an amount or a unit, null if the amount is not a number. */
export function spanSeconds(amount: ServiceForm['sl_response'], span: Span | null) {
  if (!span) return 0
  const seconds = Math.round((isBlank(amount) ? 0 : Number(amount)) * SECONDS[span])
  return Number.isNaN(seconds) ? null : seconds
}

/** Returns the fields to save. `offered` holds the ids of all departments that could be chosen. */
export const serviceFields = (form: ServiceForm, offered: Id[]) => {
  const chosen = new Set(form.department_ids.map(String))
  return {
    ...form,
    sla_response_tme: spanSeconds(form.sl_response, form.sl_response_timespan),
    sla_reslove_tme: spanSeconds(form.sl_resolution, form.sl_resolution_timespan),
    cat_assgn: form.assign_type && form.cat_assgn,
    user_flag: chosen.size > 0 && offered.every((id) => chosen.has(String(id))),
  }
}

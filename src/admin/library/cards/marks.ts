import type { Id } from '@/kit/values/ids'
import type { ChecklistTemplate, Template } from '../template'

/** Says that a tenant has taken a template over; checklists also say up to which version, and into which checklist. */
export interface Adoption {
  id: Id
  template_id: Id
  adopted_date: string | null
  adopted_version?: number | string | null
  adopted_mstr_checklist_id?: Id | null
}

export type Marked<Row> = Row & {
  showflag: boolean
  adopted_date: string | null
  adopted_version: number
  adopted_mstr_checklist_id: Id
}

/** The templates, each with what the tenant has made of it. */
export function markAdopted<Row extends Template>(
  templates: readonly Row[],
  adoptions: readonly Adoption[],
): Marked<Row>[] {
  const byTemplate = new Map(
    adoptions.toReversed().map((adoption) => [String(adoption.template_id), adoption]),
  )
  return templates.map((template) => {
    const found = byTemplate.get(String(template.id))
    return {
      ...template,
      showflag: found !== undefined,
      adopted_date: found?.adopted_date ?? null,
      adopted_version: Number(found?.adopted_version) || 0,
      adopted_mstr_checklist_id: found?.adopted_mstr_checklist_id ?? 0,
    }
  })
}

export const ADOPTION_FILTER = ['All', 'Adopted', 'Yet to Adopt'] as const
export type AdoptionFilter = (typeof ADOPTION_FILTER)[number]

export const isShown = ({ showflag }: { showflag: boolean }, filter: AdoptionFilter) =>
  filter === 'All' || showflag === (filter === 'Adopted')

/**
 * Whether the template has got something since the tenant took it over. A plain copy has no version: nothing tells which
 * of its tasks come from which template, so it stays as it is.
 */
export const isBehind = ({ adopted_version, version }: Marked<ChecklistTemplate>) =>
  adopted_version > 0 && Number(version) > adopted_version

import type { Id } from '@/kit/values/ids'
import type { ChecklistTemplate, Template } from '../template'

/** The record of an adopted template. Checklists also have a version and the id of the tenant's checklist. */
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

/** Returns the templates, each marked with whether and when the tenant has adopted it. */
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
 * Whether the template has changed since the tenant adopted it. Plain copies have no version and are never
 * updated, because their tasks hold no template ids.
 */
export const isBehind = ({ adopted_version, version }: Marked<ChecklistTemplate>) =>
  adopted_version > 0 && Number(version) > adopted_version

import type { Id } from '@/kit/values/ids'
import type { Viewer } from '../viewer'

/**
 * The two pages that show the template library. They request the same templates with different parameters.
 */
export type LibraryPage = 'library' | 'view'
export type Kind = 'checklist' | 'kpilist' | 'tickets'

/** The filters above a list. 0 and "All" mean no filter. */
export interface Filters {
  industry: Id
  process: Id
  type: string
  image: Id
  role: Id
  category: Id
}

export const noFilters = (): Filters => ({
  industry: 0,
  process: 0,
  type: 'All',
  image: 0,
  role: 0,
  category: 0,
})

/** Templates with this industry are meant for all industries. */
const EVERY_INDUSTRY = 7

/**
 * Returns the industries to request: the chosen one, or else the tenant's own. Without either, it is "All".
 */
export function industryParameter(
  page: LibraryPage,
  { isOwner }: Pick<Viewer, 'isOwner'>,
  chosen: Id,
  own: readonly Id[],
): 'All' | Id[] {
  if (chosen) return page === 'library' ? [chosen, EVERY_INDUSTRY] : [chosen]
  return isOwner || own.length === 0 ? 'All' : [...own, EVERY_INDUSTRY]
}

interface Question {
  address: string
  product_code: string
  more(filters: Filters, page: LibraryPage, viewer: Pick<Viewer, 'isOwner'>): Record<string, unknown>
}

const QUESTIONS: Record<Kind, Question> = {
  checklist: {
    address: 'api/checklist_template_all/withoutdomain',
    product_code: 'MIROVANE_CHCK',
    more: ({ type, image }, page, { isOwner }) => ({
      temp: type,
      ...(page === 'library' && isOwner && { image: image || 'no_empty_image' }),
    }),
  },
  kpilist: {
    address: 'api/checklist_template_all/withoutdomainKpi',
    product_code: 'MIROVANE_PMS',
    more: ({ role }, page) => ({
      temp: 'All',
      ...(page === 'library' && { roles: role || 'no_empty_roles' }),
    }),
  },
  tickets: {
    address: 'api/checklist_template_all/template_tkt',
    product_code: 'MIROVANE_TKT',
    more: ({ category }) => ({ service: category || 'All' }),
  },
}

/** Returns the address and the parameters for loading the templates of a kind. */
export function templateQuestion(
  page: LibraryPage,
  kind: Kind,
  viewer: Pick<Viewer, 'isOwner' | 'domain'>,
  filters: Filters,
  own: readonly Id[],
) {
  const { address, product_code, more } = QUESTIONS[kind]
  const params = {
    ind: industryParameter(page, viewer, filters.industry, own),
    processs: filters.process || 'no_empty_process',
    active: true,
    domain: viewer.domain,
    product_code,
    ...more(filters, page, viewer),
  }
  return { address, params }
}

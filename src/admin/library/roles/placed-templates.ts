import { groupByFirst } from '@/kit/values/groups'
import { sameId, type Id } from '@/kit/values/ids'
import { versionOf } from '../template'

/** The roles or skills of one designation in one department of the library. They are adopted together. */
export interface PlacedTemplate {
  id: Id
  designation_id: Id | null
  department_id: Id | null
  industry_ids: Id[] | null
  process_ids: Id[] | null
  version?: number | string | null
  /** The tenant's designation for which the template has been adopted. */
  tenant_designation_id?: Id | null
  tenant_department_id?: Id | null
  adopt_version?: number | string | null
  roles_tenant_max_id?: Id | null
}

/** A single role or skill of a template. */
export interface PlacedPart extends PlacedTemplate {
  role_name?: string | null
  skills_name?: string | null
}

/** Returns the version to adopt next. Versions are adopted one at a time. */
export const nextAdoptVersion = ({ adopt_version }: Pick<PlacedTemplate, 'adopt_version'>) =>
  (Number(adopt_version) || 0) + 1

type Place = Pick<PlacedTemplate, 'designation_id' | 'department_id'>
const placeOf = ({ designation_id, department_id }: Place) => `${designation_id ?? ''} ${department_id ?? ''}`
export const samePlace = (one: Place, other: Place) => placeOf(one) === placeOf(other)

/**
 * Returns the templates as one company sees them. It can still adopt what only other companies of the tenant
 * have adopted.
 */
export const templatesIn = (
  designations: readonly { id: Id }[],
  rows: readonly PlacedTemplate[],
): PlacedTemplate[] =>
  groupByFirst(rows, placeOf).flatMap((group) => {
    const adopted = group.filter(({ tenant_designation_id }) =>
      designations.some(({ id }) => sameId(id, tenant_designation_id)),
    )
    return adopted.length ? adopted : [{ ...group[0]!, tenant_designation_id: null }]
  })

/** Returns the query of the page that shows or edits a template. Without `row`, the page adds a new one. */
export const formQuery = (passingId: string, row?: PlacedTemplate, editviewFlag?: 'edit' | 'view') => ({
  passing_designation_id: row?.designation_id ?? '',
  ...(row && { passing_department_id: row.department_id ?? '' }),
  [passingId]: '',
  returnflagtemplate: 'true',
  ...(row && {
    editviewFlag,
    industry_ids: JSON.stringify(row.industry_ids ?? []),
    process_ids: JSON.stringify(row.process_ids ?? []),
  }),
})

/** Returns the version for rows that are added to the saved ones. A new template starts with 1. */
export const nextVersion = (stored: readonly Pick<PlacedTemplate, 'version'>[]) =>
  stored.length ? Math.max(...stored.map(versionOf)) + 1 : 1

/** Groups single roles or skills into templates by designation and department. */
export const placedTemplates = (rows: readonly PlacedTemplate[]): PlacedTemplate[] =>
  groupByFirst(rows, placeOf).map((group) => ({
    ...group[0]!,
    version: Math.max(...group.map(versionOf)),
    industry_ids: [...new Set(group.flatMap(({ industry_ids }) => industry_ids ?? []))],
    process_ids: [...new Set(group.flatMap(({ process_ids }) => process_ids ?? []))],
  }))

import { groupByFirst } from '@/kit/values/groups'
import { sameId, type Id } from '@/kit/values/ids'
import { versionOf } from '../template'

/** What belongs to one designation of the platform in one of its departments, taken over as a whole. */
export interface PlacedTemplate {
  id: Id
  designation_id: Id | null
  department_id: Id | null
  industry_ids: Id[] | null
  process_ids: Id[] | null
  version?: number | string | null
  /** Under which designation and department the tenant has it, and up to which version. */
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

/** Versions are taken over one after the other. */
export const nextAdoptVersion = ({ adopt_version }: Pick<PlacedTemplate, 'adopt_version'>) =>
  (Number(adopt_version) || 0) + 1

type Place = Pick<PlacedTemplate, 'designation_id' | 'department_id'>
const placeOf = ({ designation_id, department_id }: Place) => `${designation_id ?? ''} ${department_id ?? ''}`
export const samePlace = (one: Place, other: Place) => placeOf(one) === placeOf(other)

/** The templates as one company has them: what others of the tenant have taken over is still to be had here. */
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

/** The page on which the platform owner sees or changes such a template; without one it adds a new one. */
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

/** The next version of stored rows, for those that are added to them; new templates begin with 1. */
export const nextVersion = (stored: readonly Pick<PlacedTemplate, 'version'>[]) =>
  stored.length ? Math.max(...stored.map(versionOf)) + 1 : 1

/** Single rows, put together by their designation and department. */
export const placedTemplates = (rows: readonly PlacedTemplate[]): PlacedTemplate[] =>
  groupByFirst(rows, placeOf).map((group) => ({
    ...group[0]!,
    version: Math.max(...group.map(versionOf)),
    industry_ids: [...new Set(group.flatMap(({ industry_ids }) => industry_ids ?? []))],
    process_ids: [...new Set(group.flatMap(({ process_ids }) => process_ids ?? []))],
  }))

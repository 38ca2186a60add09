import { reactive, ref, watch } from 'vue'
import { session } from '@/frame/session/session'
import { useAnsweredRows } from '@/kit/lists/answered-rows'
import { fingerprint } from '@/kit/forms/unsaved'
import { derivedList } from '@/kit/lists/listed-rows'
import { useVisitState } from '@/kit/lists/visit-state'
import { listOf, rowsOrNone } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { FinalError } from '@/kit/requests/save-failure'
import { sameId, type Id } from '@/kit/values/ids'
import { isOff } from '@/kit/values/switches'
import { onReturn } from '@/kit/values/on-return'
import type { Library } from '../library'
import { isPending, type Template } from '../template'
import { isShown, markAdopted, type Adoption, type AdoptionFilter, type Marked } from './marks'
import { noFilters, templateQuestion, type Filters, type Kind, type LibraryPage } from './questions'

/** Loads the templates of a kind that match the filters. The default is no filter. */
export async function readTemplates<Row>(
  page: LibraryPage,
  kind: Kind,
  { who, client }: Library,
  filters = noFilters(),
) {
  const { address, params } = templateQuestion(page, kind, who, filters, [])
  return rowsOrNone<Row>(client.get(address, { params }))
}

/** Tenants only see templates that are approved, and those that never needed an approval. */
const isReleased = ({ approval }: Template, { isOwner }: Library['who']) => isOwner || !isOff(approval)

/**
 * Returns the option `known` for `createOnce`: the listed templates, or undefined if filters may hide some.
 */
export const knownIn = ({ filters, list }: ShownTemplates) =>
  fingerprint(filters) === fingerprint(noFilters()) ? () => list.rows : undefined

/** Loads the adoptions of the tenant. The platform owner has none. */
export async function readAdoptions({ who, client }: Library, kind: Kind): Promise<Adoption[]> {
  if (who.isOwner) return []
  const entity = session.text('ENTITY_ID')
  if (kind === 'checklist')
    return listOf(await client.get(path`tapi/chcklistadopt?entity_id=${entity}`), 'template_id')
  if (kind === 'kpilist') {
    const params = { active: true, entity_id: entity }
    const kpis = listOf<Adoption>(await client.get('tapi/tbl_kpi_additions_filters', { params }))
    return kpis.filter(({ template_id }) => template_id)
  }
  const services = listOf<{ id: Id; master_template_id: Id; adopt_date: string | null }>(
    await client.get(path`tapi/getAdopt/service?entity=${entity}`),
  )
  return services.map(({ id, master_template_id, adopt_date }) => ({
    id,
    template_id: master_template_id,
    adopted_date: adopt_date,
  }))
}

/**
 * Throws if the tenant has already adopted the template: the page may be out of date. A failed check does not
 * stop the adoption.
 */
export async function refuseIfAdopted(
  read: () => Promise<readonly Adoption[]>,
  { id }: Template,
  one: 'checklist' | 'KPI',
) {
  const adoptions = await read().catch((error: unknown) => logFailure('Second look at adoptions', error))
  if (adoptions?.some(({ template_id }) => sameId(template_id, id)))
    throw new FinalError(`A colleague has adopted this ${one} in the meantime.`)
}

/** The list of templates that a form was opened from, with its filters. */
export interface ShownTemplates {
  filters: Filters
  list: { rows: readonly Template[] }
}

/**
 * Loads the templates of a kind that match the filters, each marked with whether the tenant has adopted it.
 */
export function useTemplates<Row extends Template>(page: LibraryPage, kind: Kind, library: Library) {
  const { who, client, industries } = library
  const filters = useVisitState(`filters ${kind}`, noFilters)
  const adoption = useVisitState<AdoptionFilter>(`adoption ${kind}`, () => 'All')
  const templates = useAnsweredRows<Marked<Row>>(`Templates ${kind}`)

  /** Whether the adoptions could not be loaded. The templates are then shown without marks. */
  const areUnmarked = ref(false)

  let isAsked = false

  async function ask() {
    // "Try again" also reloads the industries if they could not be loaded.
    if (industries.failed && isAsked) await industries.readAgain()
    isAsked = true
    if (industries.failed) throw new Error('The industries are not known')
    const own = industries.rows.map(({ id }) => id)
    const { address, params } = templateQuestion(page, kind, who, filters.value, own)
    const adoptions = await readAdoptions(library, kind).catch((error: unknown) =>
      logFailure('Marks of adoption', error),
    )
    const found = await rowsOrNone<Row>(client.get(address, { params }))
    const rows = markAdopted(
      found.filter((template) => isReleased(template, who)),
      adoptions ?? [],
    )
    areUnmarked.value = !adoptions
    return rows
  }

  // A tenant's request includes its industries, so wait until they are loaded.
  watch(
    () => industries.reading,
    (isReading) => {
      if (!isReading && !isAsked) void templates.ask(ask)
    },
    { immediate: true },
  )
  watch(filters, () => isAsked && void templates.ask(ask), { deep: true })
  // Templates may have been changed or adopted in the meantime, by a colleague or in another window.
  onReturn(() => isAsked && templates.readAgain())

  /** The owner sees those that wait for an approval first. */
  const inOrder = (rows: readonly Marked<Row>[]) =>
    who.isOwner && page === 'library'
      ? rows.toSorted((one, other) => Number(isPending(other)) - Number(isPending(one)))
      : rows
  const list = derivedList(
    () => inOrder(templates.rows.filter((row) => isShown(row, adoption.value))),
    templates,
  )
  return reactive({ filters, adoption, list, areUnmarked, readAgain: templates.readAgain })
}

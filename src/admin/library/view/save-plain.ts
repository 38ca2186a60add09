import { createOnce } from '@/kit/requests/create-once'
import { path } from '@/kit/requests/path'
import { sameId, type Id } from '@/kit/values/ids'
import { knownIn, readTemplates, type ShownTemplates } from '../cards/use-templates'
import type { Library } from '../library'
import { templateChange } from '../shared-template'
import { titleOf, type Template } from '../template'

/** The lists that hold the industries and processes of a template besides its single ones. */
const LISTS = {
  industry_id: 'industry_id_mutiple',
  kpi_industry: 'industry_id_mutiple',
  process_id: 'kpi_process_id',
}

/** Replaces the only entry of a list if its industry or process was changed. Longer lists stay. */
const changedLists = (fields: object, now: object) =>
  Object.fromEntries(
    Object.entries(LISTS).flatMap(([field, list]) => {
      const [chosen, before] = [fields, now].map((one) => Reflect.get(one, field) as Id | null | undefined)
      const hasOne = (Reflect.get(now, list) as Id[] | null | undefined)?.length === 1
      const isChanged = field in fields && !sameId(chosen, before)
      return hasOne && isChanged ? [[list, chosen ? [chosen] : []]] : []
    }),
  )

/**
 * Returns a function that saves a new or changed template and returns its id. `more` returns further fields
 * of a changed one.
 */
export function plainSave<Form extends object, Row extends Template>(
  library: Library,
  shown: ShownTemplates,
  kind: 'checklist' | 'kpilist',
  formOf: (template?: Row) => Form,
  stored?: Row,
  more: (now: Row) => object = () => ({}),
) {
  const { client } = library
  const product_code = kind === 'checklist' ? 'MIROVANE_CHCK' : 'MIROVANE_PMS'
  const put = async (id: Id, fields: object) => {
    const checklist_template = { ...fields, product_code }
    await client.patch(`api/${path`checklist_template/${id}`}`, { checklist_template })
  }
  const create = createOnce({
    find: async (fields: Form) =>
      (await readTemplates<Row>('view', kind, library)).filter(
        (template) => titleOf(template) === titleOf(fields as unknown as Template),
      ),
    known: knownIn(shown),
    create: async (fields) => {
      const checklist_template = { ...fields, product_code }
      return (await client.post<{ data: { id: Id } }>('api/checklist_template', { checklist_template })).data
        .data
    },
    change: ({ id }, fields) => put(id, fields),
  })
  const readList = () => readTemplates<Row>('view', kind, library, shown.filters)
  const change = stored && templateChange({ stored, formOf, readList })

  return async (form: Form): Promise<Id> => {
    if (!change) return (await create(form)).id
    await change(form, (fields, now) =>
      put(stored.id, { ...fields, ...changedLists(fields, now), ...more(now) }),
    )
    return stored.id
  }
}

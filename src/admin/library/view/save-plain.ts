import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'
import { noFilters, templateQuestion } from '../cards/questions'
import type { Library } from '../library'
import { titleOf, type Template } from '../template'

/** Stores a new entry of the library, or a changed one, and answers its id. */
export function plainSave({ client, who }: Library, kind: 'checklist' | 'kpilist', stored?: Template) {
  const product_code = kind === 'checklist' ? 'MIROVANE_CHCK' : 'MIROVANE_PMS'
  const put = async (id: Id, fields: object) => {
    const checklist_template = { ...fields, product_code }
    await client.patch(`api/${path`checklist_template/${id}`}`, { checklist_template })
  }
  const create = createOnce({
    find: async (fields: object) => {
      const { address, params } = templateQuestion('view', kind, who, noFilters(), [])
      return listOf<Template>(await client.get(address, { params })).filter(
        (template) => titleOf(template) === titleOf(fields as Template),
      )
    },
    create: async (fields) => {
      const checklist_template = { ...fields, product_code }
      return (await client.post<{ data: { id: Id } }>('api/checklist_template', { checklist_template })).data
        .data
    },
    change: ({ id }, fields) => put(id, fields),
  })
  return async (fields: object): Promise<Id> => {
    if (!stored) return (await create(fields)).id
    await put(stored.id, fields)
    return stored.id
  }
}

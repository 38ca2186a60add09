import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'
import { noFilters, templateQuestion, type Kind } from '../cards/questions'
import type { Library } from '../library'
import { titleOf, type Template } from '../template'
import { kinds, savedText, stampOf } from './template-form'

interface Saved {
  id: Id
  approval?: boolean | null
}

/**
 * Stores a new template, or a changed one, however often its user has to try. Answers its id and what there is to say.
 */
export function templateSave({ client, who }: Library, kind: Kind, stored?: Template) {
  const { product_code } = kinds[kind]
  const wrapped = (form: object) => ({
    checklist_template: { ...form, product_code, ...stampOf(who, stored) },
  })
  const put = async (id: Id, form: object) => {
    await client.patch(`api/${path`checklist_template/${id}`}`, wrapped(form))
  }
  const create = createOnce({
    find: async (form: object) => {
      const { address, params } = templateQuestion('library', kind, who, noFilters(), [])
      const templates = listOf<Template & Saved>(await client.get(address, { params }))
      return templates.filter((template) => titleOf(template) === titleOf(form as Template))
    },
    create: async (form) =>
      (await client.post<{ data: Saved }>('api/checklist_template', wrapped(form))).data.data,
    change: ({ id }, form) => put(id, form),
  })

  return async (form: object): Promise<{ id: Id; text: string }> => {
    if (stored) {
      await put(stored.id, form)
      return { id: stored.id, text: savedText(kind, false, stored.approval) }
    }
    const { id, approval } = await create(form)
    return { id, text: savedText(kind, true, approval) }
  }
}

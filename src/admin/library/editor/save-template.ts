import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { changeShared, sharedEntries } from '@/kit/requests/shared-record'
import { sameId, type Id } from '@/kit/values/ids'
import { noFilters, templateQuestion, type Kind } from '../cards/questions'
import type { Library } from '../library'
import { titleOf, type Template } from '../template'
import { kinds, savedText, stampOf } from './template-form'

interface Editing<Form, Row> {
  kind: Kind
  /** The template under edit; a new one has none. */
  stored?: Row
  formOf(template?: Row): Form
  /** What follows from the template as it stands now, such as its next version. */
  more?(now?: Row): object
}

/**
 * Stores a new template, or what its user has changed in one, however often that takes. Answers its id and what there is
 * to say.
 */
export function templateSave<Form extends object, Row extends Template>(
  { client, who }: Library,
  { kind, stored, formOf, more = () => ({}) }: Editing<Form, Row>,
) {
  const { product_code } = kinds[kind]
  const wrapped = (form: object, now?: Row) => ({
    checklist_template: { ...form, ...more(now), product_code, ...stampOf(who, now) },
  })
  const put = async (id: Id, form: object, now?: Row) => {
    await client.patch(`api/${path`checklist_template/${id}`}`, wrapped(form, now))
  }

  async function readAll() {
    const { address, params } = templateQuestion('library', kind, who, noFilters(), [])
    return listOf<Row>(await client.get(address, { params }))
  }
  const create = createOnce({
    find: async (form: Form) =>
      (await readAll()).filter((template) => titleOf(template) === titleOf(form as unknown as Template)),
    create: async (form) =>
      (await client.post<{ data: Template }>('api/checklist_template', wrapped(form))).data.data,
    change: ({ id }, form) => put(id, form),
  })
  const merge = stored && sharedEntries(formOf(stored), {}, 'this template')

  return async (form: Form): Promise<{ id: Id; text: string }> => {
    if (!merge) {
      const { id, approval } = await create(form)
      return { id, text: savedText(kind, true, approval) }
    }
    await changeShared({
      read: async () => (await readAll()).find(({ id }) => sameId(id, stored.id)),
      obstacle: (now) => !now && 'This template has been rejected or deleted meanwhile.',
      write: (now) => put(stored.id, merge(form, formOf(now)), now),
    })
    return { id: stored.id, text: savedText(kind, false, stored.approval) }
  }
}

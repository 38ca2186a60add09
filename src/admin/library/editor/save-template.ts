import { createOnce } from '@/kit/requests/create-once'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'
import type { Kind } from '../cards/questions'
import { knownIn, readTemplates, type ShownTemplates } from '../cards/use-templates'
import type { Library } from '../library'
import { templateChange } from '../shared-template'
import { titleOf, type Template } from '../template'
import { kinds, savedText, stampOf } from './template-form'

interface Editing<Form, Row> {
  kind: Kind
  shown: ShownTemplates
  /** The template being edited. Undefined for a new one. */
  stored?: Row
  formOf(template?: Row): Form
  /** Returns further fields that depend on the latest saved template, such as the next version. */
  more?(now?: Row): object
}

/**
 * Returns a function that saves a template and can be called again after a failure. It returns the template's
 * id and the message to show.
 */
export function templateSave<Form extends object, Row extends Template>(
  library: Library,
  { kind, shown, stored, formOf, more = () => ({}) }: Editing<Form, Row>,
) {
  const { client, who } = library
  const { product_code } = kinds[kind]
  const wrapped = (form: object, now?: Row) => ({
    checklist_template: { ...form, ...more(now), product_code, ...stampOf(who, now) },
  })
  const put = async (id: Id, form: object, now?: Row) => {
    await client.patch(`api/${path`checklist_template/${id}`}`, wrapped(form, now))
  }

  const create = createOnce({
    find: async (form: Form) =>
      (await readTemplates<Row>('library', kind, library)).filter(
        (template) => titleOf(template) === titleOf(form as unknown as Template),
      ),
    known: knownIn(shown),
    create: async (form) =>
      (await client.post<{ data: Template }>('api/checklist_template', wrapped(form))).data.data,
    change: ({ id }, form) => put(id, form),
  })
  const readList = () => readTemplates<Row>('library', kind, library, shown.filters)
  const change = stored && templateChange({ stored, formOf, readList })

  return async (form: Form): Promise<{ id: Id; text: string }> => {
    if (!change) {
      const { id, approval } = await create(form)
      return { id, text: savedText(kind, true, approval) }
    }
    await change(form, (fields, now) => put(stored.id, fields, now))
    return { id: stored.id, text: savedText(kind, false, stored.approval) }
  }
}

import { $tenant } from '@/frame/http'
import { session } from '@/frame/session'
import { essence } from '@/kit/forms/unsaved'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'
import type { DrawnForm, MasterForm } from './master-form'

export const formsQuery = () => ({
  entity_id: session.text('ENTITY_ID'),
  users: session.text('USER_ID'),
})

const body = ({ form_name, description, form_data }: DrawnForm) => ({
  form_maintenance: {
    form_name,
    description,
    form_data,
    created_by: session.text('USER_ID'),
    entity: session.text('ENTITY_ID'),
    form_type: 'Master',
  },
})

const sameness = ({ form_name, description, form_data }: DrawnForm | MasterForm) =>
  essence([form_name, description, form_data])

/** Nobody has filled in a form that has just been drawn up. */
async function findForm(drawn: DrawnForm) {
  const answer = await $tenant.get('get_all_forms_master', { params: formsQuery() })
  return listOf<MasterForm>(answer).findLast(
    (form) => !form.completed_form_data?.length && sameness(form) === sameness(drawn),
  )
}

export const changeForm = (id: Id, drawn: DrawnForm) =>
  $tenant.patch(path`form_maintenance/${id}`, body(drawn))

/** What was sent is looked for after a failure, whatever has been typed since. */
const copyOf = (drawn: DrawnForm): DrawnForm => ({
  ...drawn,
  form_data: drawn.form_data.map((field) => ({ ...field })),
})

/** Stores one new form, once, however often it is tried and whatever is changed in between. */
export function formCreator() {
  const create = createOnce(
    findForm,
    async (drawn: DrawnForm) =>
      (await $tenant.post<{ data: MasterForm }>('form_maintenance', body(drawn))).data.data,
  )
  return async (drawn: DrawnForm) => {
    const { record, isNew } = await create(copyOf(drawn))
    if (!isNew) await changeForm(record.id, drawn)
  }
}

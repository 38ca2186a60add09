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

async function findForms(drawn: DrawnForm) {
  const answer = await $tenant.get('get_all_forms_master', { params: formsQuery() })
  return listOf<MasterForm>(answer).filter((form) => sameness(form) === sameness(drawn))
}

export const changeForm = (id: Id, drawn: DrawnForm) =>
  $tenant.patch(path`form_maintenance/${id}`, body(drawn))

/** Stores one new form, once, however often it is tried and whatever is changed in between. */
export const formCreator = () =>
  createOnce({
    find: findForms,
    create: async (drawn: DrawnForm) =>
      (await $tenant.post<{ data: MasterForm }>('form_maintenance', body(drawn))).data.data,
    change: ({ id }, drawn) => changeForm(id, drawn),
  })

/*
 * Reads, creates and changes master forms on the server. Creating and changing send the same body,
 * and a creation whose outcome is unknown is looked up by comparing the listed forms with the
 * drawn one. User and entity for the list come from the session at each call, so someone must be
 * signed in first.
 */
import { $tenant } from '@/frame/requests/http'
import { entityOf } from '@/frame/session/entity-of'
import { session } from '@/frame/session/session'
import { fingerprint } from '@/kit/forms/unsaved'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { stillListed } from '@/kit/requests/shared-record'
import type { Id } from '@/kit/values/ids'
import type { DrawnForm, MasterForm } from './master-form'

export const formsQuery = () => ({ entity_id: session.text('ENTITY_ID'), users: session.text('USER_ID') })

/**
 * `stored` is the existing form on a change and stays empty on a creation, so `entityOf` can tell
 * the two apart.
 */
const body = ({ form_name, description, form_data }: DrawnForm, stored = {}) => ({
  form_maintenance: {
    form_name,
    description,
    form_data,
    created_by: session.text('USER_ID'),
    entity: entityOf(stored),
    form_type: 'Master',
  },
})

/**
 * Only what the author draws counts here, because a drawn form has no id yet that could be
 * compared.
 */
const sameness = ({ form_name, description, form_data }: DrawnForm | MasterForm) =>
  fingerprint([form_name, description, form_data])

const readForms = async () =>
  listOf<MasterForm>(await $tenant.get('get_all_forms_master', { params: formsQuery() }))

/** Loads a form with everything its author has entered, which only the list returns. */
export const readForm = (form: MasterForm) =>
  stillListed(readForms, form, 'This form is no longer available to you.')

export const changeForm = (stored: { id: Id }, drawn: DrawnForm) =>
  $tenant.patch(path`form_maintenance/${stored.id}`, body(drawn, stored))

/** Returns the function that creates a form. A retry never creates it twice, even if it was changed. */
export const formCreator = (known: () => readonly MasterForm[]) =>
  createOnce({
    // More than one form can match, so the result is a list, and `known` supplies the forms that
    // were there before.
    find: async (drawn: DrawnForm) =>
      (await readForms()).filter((form) => sameness(form) === sameness(drawn)),
    known,
    create: async (drawn: DrawnForm) =>
      (await $tenant.post<{ data: MasterForm }>('form_maintenance', body(drawn))).data.data,
    change: changeForm,
  })

/*
 * Defines the list of common users and its two forms. Adding and editing share the email rule and
 * the handling of an address in use, but each asks the server with a call of its own. Saving an
 * edit is followed by a request that carries the new name and address over to a partner.
 */
import { pageClient } from '@/frame/requests/http'
import { column, pick, text } from '@/frame/masters/definition'
import { emailRule } from '@/kit/fields/email'
import { notListed } from '@/kit/lists/not-listed'
import { path } from '@/kit/requests/path'
import { platformForm, platformMaster } from './platform-master'
import { platformScreens } from './screens'

/**
 * Replaces the default client of `platformMaster`. The follow-up request of the edit form uses it
 * too.
 */
const client = pageClient('/Common_user')

const hint = '* required'
const role = { placeholder: 'Role', hint, from: () => 'usertypes', shows: 'code' }
const email = text('email', 'Email', { placeholder: 'Email', hint, rule: emailRule })
/**
 * An email of spaces only counts as missing. After a rejection only the email is cleared, so the
 * name and role need not be entered again.
 */
const entered = {
  ready: ({ email }: { email: string }) => email.trim() !== '',
  taken: 'E-Mail ID exists!',
  dropsTaken: 'email' as const,
}

/** The users of the platform owner's area. */
export const commonUser = platformMaster({
  title: 'Common users',
  one: 'common user',
  table: 'common_users',
  wrapper: 'commonuser',
  client,
  ...platformScreens.commonUser,
  instead: () => notListed,
  columns: [column('Name', 'name'), column('Email', 'email'), column('Role', 'code')],
  add: platformForm({
    ...entered,
    heading: 'Add Common User',
    fields: [
      text('name', 'Name', { placeholder: 'Name', hint, required: 'Name is required' }),
      email,
      pick('user_types_id', 'Role', { ...role, required: 'Role is required' }),
    ],
    check: ({ email }) => path`validate_common_users/${email}`,
    success: 'User added. The first password has been sent by email.',
  }),
  edit: platformForm({
    ...entered,
    heading: 'Edit Common User',
    fields: [text('name', 'Name', { placeholder: 'Name', hint }), email, pick('user_types_id', 'Role', role)],
    buttons: ['UPDATE', 'CANCEL'],
    // The id tells the server which user is being edited. The add form has none to send.
    check: ({ email }, { id }) => path`validate_common_users_edit/?mail=${email}&id=${id}`,
    // A common user can also be a partner. The server finds the partner by the previous email address.
    follows: ({ name, email }, { loaded }) =>
      client.get('update_partnerbaseduser', { params: { name, mail: email, oldmail: loaded.email } }),
    stepsBack: 'after cancelling',
  }),
})

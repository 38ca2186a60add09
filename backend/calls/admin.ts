/*
 * Adds pictures to the common library, from an upload or an address, and copies a changed name and
 * email to partners. The remaining calls are lookups built from the shared `list` and `check`
 * handlers.
 */
import type { Call, Calls } from '../engine/call'
import { Refusal } from '../engine/refusal'
import { checkRight } from '../engine/scope'
import { folded } from '../engine/values'
import { check } from '../mechanisms/check'
import { storeFile, storePlaceholder } from '../mechanisms/files'
import { list } from '../mechanisms/list'
import { findTable } from '../tables'

/** Puts a stored file into the common picture library. */
function addImage(call: Call, name: string) {
  const images = findTable('image')
  checkRight(call, images, 'add_screen')
  // The tenant is part of the search, since other tenants may have uploads of the same name.
  // Without a match the picture is added with no file.
  const file = call.records.where('uploads', { name, tenant: call.user.tenant })[0]?.id
  return { status: 'success', data: call.records.insert('image', { name, file }) }
}

export const adminCalls: Calls = {
  'POST imageupload': (call) => {
    const [file] = call.files
    if (!file) throw new Refusal(422, 'The file is missing')
    return addImage(call, storeFile(call.records, file))
  },
  'POST imageuploadurl': (call) => addImage(call, storePlaceholder(call.records, call.body.imageUrl)),

  'GET clients_domain_exist/:sub_domain/domain': list('clients'),
  'GET validate_common_users/:email': check('common_users'),
  'GET validate_common_users_edit': check('common_users', { field: 'email' }),
  'GET update_partnerbaseduser': (call) => {
    const { records, query } = call
    // This call is a GET but changes records, so it has to ask for the right to edit.
    checkRight(call, findTable('common_users'), 'edit_screen')
    const { name, email } = { name: query.one('name'), email: query.one('mail') }
    // The query gives no partner id, so the old email finds the rows. Several may match, and all
    // of them are updated.
    const partners = records
      .all('partners')
      .filter((row) => folded(row.email) === folded(query.one('oldmail')))
    for (const { id } of partners) records.update('partners', id, { name, email })
    return { data: null }
  },
}

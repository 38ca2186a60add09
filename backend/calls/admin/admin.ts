/*
 * Answers administration calls that do more than a plain save. New common users get a generated
 * password by mail, new partners start unapproved, and a partner can be told by mail of the
 * approval. Uploaded or linked pictures first become stored files, and `addImage` then adds them
 * to the library. Most handlers let the shared write functions store the row and then add their
 * own step, so the order within a handler matters.
 */
import type { Call, Calls } from '../../engine/call'
import { present } from '../../engine/present'
import { Refusal } from '../../engine/refusal'
import { checkRight } from '../../engine/scope'
import { COMMON } from '../../engine/store'
import type { Row } from '../../engine/table'
import { folded, toBoolean } from '../../engine/values'
import { check } from '../../mechanisms/check'
import { storeFile, storePlaceholder } from '../../mechanisms/files'
import { writeMail } from '../../mechanisms/outbox'
import { addProcess } from '../../mechanisms/new-tenant'
import { plainCall } from '../../mechanisms/plain'
import { addRow, changeRow, readFields } from '../../mechanisms/write'
import { hashPassword, makePassword } from '../../session/passwords'
import { findTable } from '../../tables'

const commonUsers = findTable('common_users')
const processes = findTable('process')

/** Library pictures never replace a file of the same name, because templates may use the existing one. */
const LIBRARY = { keeps: true }

/** Adds an uploaded file to the common picture library. */
function addImage(call: Call, name: string) {
  const images = findTable('image')
  checkRight(call, images, 'add_screen')
  // Looks for the name that the storing function returned, which may differ from the uploaded one
  // because library files are not replaced.
  const file = call.records.where('uploads', { name, tenant: call.user.tenant })[0]?.id
  return { status: 'success', data: call.records.insert('image', { name, file }) }
}

export const adminCalls: Calls = {
  'POST imageupload': (call) => {
    const [file] = call.files
    if (!file) throw new Refusal(422, 'The file is missing. Choose it again.')
    return addImage(call, storeFile(call.records, file, LIBRARY))
  },
  'POST imageuploadurl': (call) =>
    addImage(call, storePlaceholder(call.records, call.body.imageUrl, LIBRARY)),

  'POST common_users': (call) => {
    // The row is stored first because the next steps need its id. Only the hash goes into the
    // user's row, so the mail has to carry the password itself, and the reply gives just the id.
    const { id } = addRow(call, commonUsers, call.body)
    const password = makePassword()
    const { email } = call.records.update('common_users', id, { password: hashPassword(password) })
    writeMail(call.records, { kind: 'new_user', to: [email], parameters: { password }, record: id })
    return { data: { id } }
  },
  'POST process': (call) => {
    // Tenants save a process like any other record. Only the common tenant goes on to
    // `addProcess`, which receives no call and so cannot check the user's right. That is why the
    // check comes first here.
    if (call.user.tenant !== COMMON) return plainCall(call, processes)
    checkRight(call, processes, 'add_screen')
    const { name } = readFields(processes, call.body)
    if (!folded(name)) throw new Refusal(422, 'Enter a name.')
    const { id } = addProcess(call.records, name)
    return { data: { id } }
  },

  'POST partners': (call) => {
    const partners = findTable('partners')
    const { id } = addRow(call, partners, call.body)
    // Set after the row is stored, so a request that sends `approval: true` still creates an
    // unapproved partner.
    return { data: present(call.records, partners, call.records.update('partners', id, { approval: false })) }
  },
  'PUT partners/:id': (call) => {
    const isApproved = (row?: Row) => toBoolean(row?.approval)
    // Must be read before the change, as the mail depends on the earlier state.
    const before = call.records.get('partners', call.path.id)
    const partner = changeRow(call, findTable('partners'), call.path.id, call.body)
    // Mails only when asked to and when the approval goes from off to on. Saving an approved
    // partner again sends nothing.
    if (toBoolean(call.query.one('mail_flag')) && isApproved(partner) && !isApproved(before))
      writeMail(call.records, { kind: 'partner_approved', to: [partner.email], record: partner.id })
    return { data: present(call.records, findTable('partners'), partner) }
  },

  'GET validate_common_users/:email': check('common_users'),
  'GET validate_common_users_edit': check('common_users', { field: 'email' }),
  'GET update_partnerbaseduser': (call) => {
    const { records, query } = call
    // Although it is a GET, this call writes to partners, so it needs the right to edit.
    checkRight(call, commonUsers, 'edit_screen')
    // The names follow the order of the keys: `mail` in the query becomes the partner's `email`.
    const [name, email] = ['name', 'mail'].map((key) => query.one(key))
    const partners = records
      .all('partners')
      .filter((row) => folded(row.email) === folded(query.one('oldmail')))
    for (const { id } of partners) records.update('partners', id, { name, email })
    return { data: null }
  },
}

/*
 * Serves what a client needs around its screens once a user has signed in: features, products and
 * rights, switching entities, changing the password, uploads, devices and push messages. The
 * feature call and the entity switch both build their answers with `productsOf` and `rightsOf`, so
 * they describe a user in the same shape. Screen rights pass through `knownScreens` before they
 * are returned. Registering and updating a device both end in `register`, which ties the device to
 * the signed-in user.
 */
import type { Call, Calls } from '../../engine/call'
import type { Records } from '../../engine/records'
import { Refusal } from '../../engine/refusal'
import { visibleRow } from '../../engine/scope'
import type { Row } from '../../engine/table'
import { folded, same, toId, toIds } from '../../engine/values'
import { storeFile, storePlaceholder } from '../../mechanisms/files'
import { list } from '../../mechanisms/list'
import { writePush } from '../../mechanisms/outbox'
import { addRow, changeRow } from '../../mechanisms/write'
import { isPassword, newPassword } from '../../session/passwords'
import { activeRoles, rightsOfRoles, rightsOfType, type ScreenRight } from '../../session/rights'
import {
  choosableEntities,
  closeSessions,
  moveSession,
  usersWithEmail,
  userTable,
} from '../../session/sessions'
import { findTable } from '../../tables'

const devices = findTable('notification_token')

export const frameCalls: Calls = {
  'GET get_features_by_role/:user_id': (call) => {
    // The answer describes the user of the session. The `user_id` in the path is not read.
    const { record, client, email } = call.user
    // Entities whose row cannot be found are left out.
    const entity_list = choosableEntities(call.records, client, email).flatMap((id) => {
      const entity = call.records.get('entities', id)
      return entity ? [{ id, name: entity.name }] : []
    })
    const features = activeRoles(call.records, record.roles).flatMap((role) => toIds(role.features))
    const roles_list = codes(call.records, 'features', features)
    const { branch_id } = record
    return {
      data: [{ entity_list, roles_list, product_list: productsOf(call, record).usable, branch_id }],
      ...rightsOf(call, record),
    }
  },
  'GET get_email_by_entity': (call) => {
    if (folded(call.query.one('email')) !== folded(call.user.email))
      throw new Refusal(403, 'This email belongs to another user.')
    const entity = toId(call.query.one('entity_id'))
    // Each account with this email is tried, by its main entity or its list of others. The 0 only
    // stands in for a missing entity, which the check below refuses in any case.
    const user = usersWithEmail(call.records, call.user.email).find(
      (row) => row.entity_id === entity || toIds(row.entity).includes(entity ?? 0),
    )
    // A matching account is not enough, as the entity must also be among those that can be chosen
    // for this client and email.
    if (!user || !entity || !choosableEntities(call.records, call.user.client, user.email).includes(entity)) {
      throw new Refusal(403, 'You do not have access to this entity.')
    }
    // This must follow both checks, since the session belongs to the other account from here on.
    // The answer is therefore built from `user`, the account that was moved to.
    moveSession(call.records, call.session, user.id)
    // Settings without an entity apply to every entity.
    const settings = (type: string) =>
      call.records
        .where('tenant_masters', { type, active: true })
        .filter(({ entity_id }) => !entity_id || same(entity_id, entity))
    const { id, name, branch_id } = user
    return {
      data: { id, name, branch_id, product_list: productsOf(call, user).usable },
      ...rightsOf(call, user),
      rating_setting: settings('RatingSetting').map(({ self_rating }) => ({ self_rating })),
      calc_settings: settings('CalcSetting').map(({ show }) => ({ show })),
    }
  },
  'GET get_screen_and_user_data_by_role': (call) => {
    const { user_types_id: type } = call.user.record
    return {
      data: {
        user_type_code: call.records.get('usertypes', type)?.code ?? '',
        common_screen_dataset: knownScreens(call, rightsOfType(call.records, type)),
      },
    }
  },
  'POST sessions/change_password': ({ body, records, session, user }) => {
    const table = userTable(user.tenant)
    const stored = records.need(table, user.id)
    // A missing old password is compared as empty text. A wrong one is answered with "failure" and
    // not with an error.
    if (!isPassword(stored.password, String(body.old_password ?? '').trim())) return { result: 'failure' }
    const password = newPassword(body.password)
    // All accounts that share the email get the same password, so that one login keeps working for
    // each of them.
    for (const { id } of usersWithEmail(records, user.email)) {
      records.update(table, id, { password })
      // The current session's id is passed along here, whereas a reset by code has no session to
      // name.
      closeSessions(records, id, session.id)
    }
    return { result: 'success' }
  },
  'POST image_upload_base_object': ({ files, records }) => {
    const file = files.find(({ field }) => field === 'imageupload')
    if (!file) throw new Refusal(422, 'The file is missing. Choose it again.')
    storeFile(records, file)
    return { status: 'success' }
  },
  'POST bulk_image_upload_url': ({ body, records }) => {
    // Workbooks may leave out "http://". Values that are not addresses are skipped.
    const addresses = [body.imageUrl].flat().map((link) => String(link).replace(/^(?!https?:)/, 'http://'))
    // An address needs a host and at least one character of a path. The text "none" becomes a host
    // without a path and is skipped, as is a host followed directly by a query.
    for (const address of addresses)
      if (/^https?:\/\/[^/]+\/[^?#]/.test(address)) storePlaceholder(records, address)
    return { status: 'success' }
  },
  'GET get_users_device/:user_id': list('notification_token', {
    where: { active: true },
    by: '',
    answers: 'device_token device_flag user_id',
  }),
  // A device belongs to the user who registers it.
  'POST notification_token': (call) => register(call, addRow(call, devices, call.body)),
  'PUT update_users_device/:id': (call) => {
    const device = visibleRow(call, devices, call.path.id)
    // Seeing a device is not enough to change it. The check comes before `changeRow`, so a refusal
    // leaves the row as it was.
    if (!same(device.user_id, call.user.id)) throw new Refusal(403, 'This device belongs to another user.')
    return register(call, changeRow(call, devices, device.id, call.body))
  },
  'POST send_notification': ({ body, records }) => {
    // `body` is renamed because the call's own body already has that name.
    const { device_token, title, body: text } = body
    writePush(records, { device_token, title, body: text })
    return { data: [] }
  },
  'GET get_current_date_time': ({ now }) => ({ data: now.toISOString().slice(0, 19) }),
}

/**
 * Runs after the row has been written and sets its owner again, so a `user_id` sent by the client
 * does not last.
 */
const register = ({ records, user }: Call, { id }: Row) => ({
  data: records.update('notification_token', id, { user_id: user.id }),
})

/** Returns the rights for each screen, except for those whose codes the real service may not know. */
const knownScreens = ({ records, withProposals }: Call, screens: ScreenRight[]) =>
  screens
    .filter(({ id }) => withProposals || !records.get('screen_rights', id)?.proposed)
    .map(({ id: _, screen_name: __, ...right }) => right)

/**
 * Returns the codes in the order of the ids. Unknown and inactive rows are dropped, while a row
 * without an `active` value counts as active.
 */
const codes = (records: Records, table: string, ids: unknown) =>
  toIds(ids).flatMap((id) => {
    const row = records.get(table, id)
    return row && row.active !== false ? [row.code] : []
  })

/**
 * Returns the products that were given to a user, and all that they can use. Without any of their own, users have
 * those of the tenant. Products that are switched off for the tenant do not count.
 */
function productsOf({ records, user: { client } }: Call, user: Row) {
  const ofTenant = codes(records, 'product', records.get('clients', client)?.product_ids)
  const given = records
    .where('user_products', { users_id: user.id, active: true })
    .flatMap(({ product_id }) => codes(records, 'product', product_id))
  const own = given.filter((code) => ofTenant.includes(code))
  // The fallback depends on `given`, not on `own`. If the tenant has A and B, a user who was given
  // nothing can use both, but one who was given only C can use nothing. Testing `own` would hand
  // that user A and B.
  return { own, usable: given.length ? own : ofTenant }
}

/** Returns the products and rights of a user, with their employee record if there is one. */
function rightsOf(call: Call, user: Row) {
  const { records } = call
  const roles = activeRoles(records, user.roles).map(({ id }) => id)
  const { modules, screens } = rightsOfRoles(records, roles)
  // Employees without a `refno` are skipped first, so that a user without a reference does not
  // match them. `products_by_users` holds only the user's own products and is empty for those who
  // use the tenant's.
  return {
    emp_details: records
      .where('employee', { active: true })
      .filter(({ refno }) => refno && folded(refno) === folded(user.emp_ref_no))
      .map(({ id, empno }) => ({ id, empno })),
    modules_by_users: modules,
    screen_by_users: knownScreens(call, screens),
    products_by_users: productsOf(call, user).own.map((product_code) => ({ product_code })),
  }
}

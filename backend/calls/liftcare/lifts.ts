/*
 * Answers requests about lifts: lists by approval state, pages for viewing and editing, and
 * changes to one lift or to many. Handlers that work on one lift first read it with `visibleRow`,
 * and the later steps use the id of that stored row. Writes then get either the guarded table or
 * an unguarded one, depending on the user's part in the lift as its creator, its approver or the
 * maker of its contract. New lifts and copies both pass through `addLift`, which gives them a code
 * and then hands them to the approval step.
 */
import type { Call, Calls } from '../../engine/call'
import { chosen } from '../../engine/filters'
import { present } from '../../engine/present'
import { checkRight, unguarded, visibleRow, visibleRows } from '../../engine/scope'
import type { Names, Row, Rows, Table } from '../../engine/table'
import { folded, isRecord, same, toBoolean, toId, toIds } from '../../engine/values'
import { policyOf } from '../../mechanisms/liftcare/agreements'
import { outstandingOfLift } from '../../mechanisms/liftcare/contract-figures'
import { liftsUnder, runs } from '../../mechanisms/liftcare/contract-state'
import { forMeToApprove, inState } from '../../mechanisms/approvals/state'
import { decidesOn } from '../../mechanisms/approvals/decisions'
import { admit } from '../../mechanisms/approvals/outcome'
import { latestRows } from '../../mechanisms/approvals/rounds'
import { bulk } from '../../mechanisms/bulk'
import { holding, list } from '../../mechanisms/list'
import { addToSet, storeSet } from '../../mechanisms/sets'
import { inUserScope, namingUser } from '../../mechanisms/user-scope'
import { addRow, changeRow, readFields, sentRows, storeOne } from '../../mechanisms/write'
import { findTable } from '../../tables'
import { decidedAs, stateOf } from '../../tables/states'

const lifts = findTable('lift')
const parts = findTable('lift_spare_parts')
const works = findTable('scope_of_work')
const answers = findTable('lift_job_history')
const isDecided = decidedAs('Lift')

/** Returns the age of a lift in whole years, since its handover or its year of installation. */
function ageOf(
  { reference_type, cust_handover_date, year_of_installation }: Row,
  now = new Date(),
): number | null {
  // Reference type `LO` counts from the handover date, and other types count from 1 January of the
  // year of installation. Without a year, `&&` stops before the text is built, so the check below
  // sees an empty value and returns null.
  const since =
    reference_type === 'LO' ? cust_handover_date : year_of_installation && `${year_of_installation}-01-01`
  if (!reference_type || !since) return null
  const begun = new Date(String(since).slice(0, 10))
  // The difference of the years is one too high until the anniversary has come. For a lift handed
  // over on 2020-06-15, 1 March 2024 gives 2024 - 2020 - 1 = 3, and 1 July 2024 gives 4.
  const isBefore =
    now.getMonth() < begun.getMonth() ||
    (now.getMonth() === begun.getMonth() && now.getDate() < begun.getDate())
  return now.getFullYear() - begun.getFullYear() - Number(isBefore)
}

/**
 * Counts the active rows of a table that name the lift in `lift_ids`. Wrapping and flattening lets
 * a single id and a list of ids take the same path, and a missing value matches no lift.
 * `includes` compares strictly, so the ids must have the same type as `row.id`.
 */
const held = (table: string) => (row: Row, records: Rows) =>
  records.where(table, { active: true }).filter(({ lift_ids }) => [lift_ids].flat().includes(row.id)).length

/** Fields that lists add to those of a lift. */
export const LIFT_NAMES: Names = {
  // The wrapper passes on the row alone. If `ageOf` stood here directly, it would receive the
  // records as its second argument and take them for the current time.
  lift_age: (row) => ageOf(row),
  route_no: 'route_no',
  // JSON leaves out fields that are undefined, so the fallback to null keeps this field in the
  // answer for a lift without a policy.
  policy_id: ({ id }, records) => policyOf(records, id) ?? null,
  policy_name: ({ id }, records) => records.get('policy_type_mstr', policyOf(records, id))?.ptype ?? null,
  // Planned visits are of the first type that the policy includes.
  tkt_catg_id: ({ id }, records) =>
    records.holding('ticket_definition', 'policy_id', policyOf(records, id))[0]?.visit_type_id ?? null,
  quotation_count: held('quotation_details'),
  contract_count: held('contract_details'),
  outstanding_till_date: (lift, records) => outstandingOfLift(records, lift),
  created_by: 'created_by.name',
  updated_by: 'updated_by.name',
  // An approval row counts only while it is open and its status is still `Just Created`. Both are
  // tested, so a user whose step has another status drops out even if `open_seq` is still true.
  open_approved_users: ({ id }, records) =>
    records
      .where('approval_process', { transaction_type: 'Lift', transaction_type_id: id, open_seq: true })
      .filter(({ approved_status }) => approved_status === 'Just Created')
      .map(({ user_id }) => user_id),
}

/** Names that the view page shows, but the real service may not send. */
const VIEW_NAMES: Names = {
  policy_name: LIFT_NAMES.policy_name!,
  lift_type_name: 'lift_type_id',
  lift_make_name: 'lift_make_id',
  branch_name: 'branch_id',
}

/**
 * Fields that all lists made by `inTab` return. Some of them, such as `lift_age` and
 * `policy_name`, are worked out by `LIFT_NAMES`, so renaming one there means renaming it here too.
 */
const COMMON = `lift_code contract_no customer_name branch_name route_no building_name lift_age cust_handover_date
  policy_name inserted_at created_by updated_at updated_by status reference_type reference_type_value`

/**
 * Limits a list by the user's branches and routes. The list of lifts to approve uses
 * `forMeToApprove` in its place.
 */
const ofUser = inUserScope('lift', 'branch_id', 'route_no')

/** Selects lifts by the policy in their scope of work. */
function underPolicy({ records, query }: Call) {
  const asked = chosen('policy_type_id', query.list('policy_type_id'))
  // The address already says which lifts are meant.
  query.passOver('status')
  // Without a policy in the query, every lift passes and `policyOf` is not called at all.
  // Otherwise one match is enough: if 2 and 5 are asked for, a lift under policy 5 passes.
  return ({ id }: Row) => asked.length === 0 || asked.some((policy) => same(policyOf(records, id), policy))
}

/** Returns the call for one of the lists of lifts. */
const inTab = (when: ((call: Call) => (row: Row) => boolean)[], more = '') =>
  list('lift', {
    by: `active lift_code_id=id contract_no_id=contract_id customername_id=customer_id branch_id route_id=route_no
      buildingname_id=building_id created_by_id=created_by`,
    when: [...when, underPolicy],
    answers: `${COMMON} ${more}`,
    names: LIFT_NAMES,
    search: 'lift_code customer_name branch_name building_name contract_no',
  })

/**
 * Whether a request only puts a lift into service under a contract that the user has created, which needs no
 * right to change lifts.
 */
const beginsOwnContract = (
  { records, user }: Call,
  lift: Row,
  { id: _, ...fields }: Record<string, unknown>,
) =>
  fields.status === 'Live' &&
  Object.keys(fields).length === 1 &&
  records
    .holding('contract_details', 'created_by', user.id)
    .some((contract) => runs(contract) && liftsUnder(contract).includes(lift.id))

/** Opens a table to users without the right to edit if they have added the lift and no one else has decided on it. */
const forAuthor = ({ records, user }: Call, lift: Row, table: Table) =>
  same(lift.created_by, user.id) && user.may('SCN_FMS_LIFT', 'add_screen') && !isDecided(lift, records)
    ? unguarded(table)
    : table

/** Whether a lift already has this reference. Leading zeros are ignored, and rejected lifts do not count. */
function isTaken(records: Rows, reference_type: unknown, value: unknown): boolean {
  // `007` and `7` both become `7` and therefore clash, while `70` stays different because only
  // zeros at the start are cut.
  const numberOf = (reference: unknown) => folded(reference).replace(/^0+/, '')
  // Only lifts of the same reference type are compared, so two types can share a number. The
  // search goes through `records` and not through `visibleRows`, so the answer does not depend on
  // which lifts the user sees.
  return records
    .where('lift', { reference_type })
    .some(
      (row) => numberOf(row.reference_type_value) === numberOf(value) && stateOf(row.status) !== 'rejected',
    )
}

/**
 * Turns a check into the form of the answer: status 0 with the message if there is a match, and
 * status 1 with an empty message if there is none.
 */
const found = (is: boolean, message: string) => (is ? { status: 0, message } : { status: 1, message: '' })

/** Lifts: their lists, the rows that belong to each lift, and changes to many at once. */
export const liftCalls: Calls = {
  // Includes cancelled lifts, which were approved before.
  'GET get_lift_approved_Dataset': inTab(
    [namingUser('user_id', 'logged_user_id'), ofUser, inState('approved cancelled')],
    'customer_id quotation_count contract_count amc_start_date amc_end_date outstanding_till_date contract_id',
  ),
  'GET get_lift_pending_dataset': inTab([namingUser('user_id'), ofUser, inState('pending')]),
  'GET get_lift_to_be_approve_dataset': inTab(
    [namingUser('user_id', 'logged_user_id'), forMeToApprove('Lift')],
    'open_approved_users',
  ),
  'GET get_lift_reject_dataset': inTab([namingUser('user_id'), ofUser, inState('rejected')]),
  'GET get_lift_code': list('lift', {
    by: 'active',
    when: [ofUser, holding('lift_code', 'lift_code')],
    answers: 'lift_code',
  }),
  'GET get_multiple_lift': list('lift', {
    by: 'lift_ids=id',
    answers: `lift_code route_no building_name block_name lift_make_name policy_name policy_id sales_tcv tkt_catg_id
      drive_type_id highway_landing_type_id status`,
    names: LIFT_NAMES,
  }),
  'GET get_lift_data_coordinates/:lift_id': (call) => {
    const { latitude, longitude } = visibleRow(call, lifts, call.path.lift_id)
    return { data: [{ latitude, longitude }] }
  },
  'GET get_lift_count/:customer_id': (call) => {
    // Only lifts visible to the user are counted, so two users can get different totals for the
    // same customer.
    const own = visibleRows(call, lifts).filter((row) => same(row.customer_id, call.path.customer_id))
    // Each status that occurs becomes a key beside `total`. Two `Live` lifts and one `Approved`
    // give total 3, Live 2 and Approved 1. A status that no lift has gets no key, not a zero.
    const counts: Record<string, number> = { total: own.length }
    for (const { status } of own) counts[String(status)] = (counts[String(status)] ?? 0) + 1
    return { data: counts }
  },
  'GET lift_ref_no_check': ({ records, query }) => {
    const [reference_type, value] = ['reference_type', 'reference_type_value'].map((key) => query.one(key))
    return found(isTaken(records, reference_type, value), 'This number is in use')
  },

  'POST lift': (call) => ({ data: { id: addLift(call, call.body) } }),
  'POST lift/:id/copy': (call) => {
    const { records, body } = call
    const stored = visibleRow(call, lifts, call.path.id)
    const { reference_type, reference_type_value } = body
    // Values that replace those of the original. The empty `lift_code` makes `addLift` build a new
    // one, and the copy starts without the contract and its dates.
    const own = {
      status: 'Approved',
      lift_code: null,
      contract_id: null,
      amc_start_date: null,
      amc_end_date: null,
    }
    // Later entries win, so the stored row has to come first. The reference comes from the request
    // alone: if it is left out there, it becomes undefined and the original's number is not taken
    // over.
    const id = addLift(call, { lift: { ...stored, ...own, reference_type, reference_type_value } })
    // The rows of the original are copied after the lift, because they need its new id. Taking
    // `id` out keeps the old row ids away from `insert`, and `lift_id` comes last so that it
    // replaces the link to the original.
    for (const table of ['scope_of_work', 'lift_spare_parts', 'lift_job_history']) {
      for (const { id: _, ...row } of records.holding(table, 'lift_id', stored.id))
        records.insert(table, { ...row, lift_id: id })
    }
    return { data: { id } }
  },
  'PUT lift/:id': (call) => {
    const lift = visibleRow(call, lifts, call.path.id)
    // A request that contains `active` uses the guarded table even for the lift's creator, so the
    // exception in `forAuthor` does not extend to switching a lift on or off.
    const table = 'active' in readFields(lifts, call.body) ? lifts : forAuthor(call, lift, lifts)
    return { data: present(call.records, lifts, changeRow(call, table, lift.id, call.body)) }
  },
  'PUT lift_status_update': bulk('lift'),
  'PUT multiple_update_lift': (call) => ({
    data: sentRows(lifts, call.body).map((fields) => {
      const stored = visibleRow(call, lifts, fields.id)
      // The exception is judged row by row. A row with an id and only the status `Live` can use
      // it, but a row that also sends a `lift_code` cannot, because `beginsOwnContract` accepts
      // exactly one field besides the id.
      const table = beginsOwnContract(call, stored, fields) ? unguarded(lifts) : lifts
      return present(call.records, lifts, storeOne(call, table, fields))
    }),
  }),

  'GET getLiftEditData': (call) => {
    const row = visibleRow(call, lifts, call.query.one('lift_id'))
    const of = (table: string) => call.records.holding(table, 'lift_id', row.id)
    // If a lift has several scopes of work, the last one is sent, and null if it has none. Each
    // spare part also carries its `spare_parts_id` under the name `spare_id`.
    return {
      data: [
        {
          ...withNames(call, row),
          scope_of_work: of('scope_of_work').at(-1) ?? null,
          spare_set: of('lift_spare_parts').map((part) => ({
            ...present(call.records, { ...parts, record: parts.lists }, part),
            spare_id: part.spare_parts_id,
          })),
          // The real service may only send the attributes with an answer.
          job_history_set: call.withProposals ? attributesOf(call, row) : answeredIn(call, row),
        },
      ],
    }
  },
  'GET getLiftViewData': (call) => {
    const { records, query } = call
    const row = visibleRow(call, lifts, query.one('lift_id'))
    const contracts = records
      .where('contract_details', { active: true })
      .filter(({ lift_ids }) => [lift_ids].flat().includes(row.id))
    // Spreading `false` adds nothing, so the names from `VIEW_NAMES` appear only if
    // `withProposals` is set. In the job history, `value_des` holds the id of a choice and is
    // replaced by the name of that choice. Approvals come from the latest round only.
    return {
      data: [
        {
          ...present(records, lifts, row),
          ...(call.withProposals &&
            present(records, { ...lifts, names: VIEW_NAMES, record: Object.keys(VIEW_NAMES) }, row)),
          spare_set: records
            .holding('lift_spare_parts', 'lift_id', row.id)
            .map(({ spare_group_id, spare_parts_id, policy_id }) => ({
              spare_group_id,
              policy_id,
              spare_name: records.get('spare_parts_master', spare_parts_id)?.spare_parts_name ?? null,
            })),
          job_history_set: answeredIn(call, row).map(({ attribute_set: _, value_des, ...answer }) => ({
            ...answer,
            value_des: records.get('attribute_lookup', value_des)?.lookup_name ?? null,
          })),
          approval_list: latestRows(records, 'Lift', row.id).map(({ user_id, level, ...step }) => ({
            name: records.get('users', user_id)?.name ?? null,
            level,
            approved_status: step.approved_status,
            approved_on: step.approved_on,
          })),
        },
      ],
      contract_dataset: contracts.map(({ id, contract_no, status }) => {
        // The last payment schedule supplies the dates. A contract without a schedule still
        // appears, with null for both.
        const terms = records.holding('contract_payment_schedule', 'contract_detail_id', id).at(-1)
        return {
          contract_no,
          status,
          payment_start_date: terms?.payment_start_date ?? null,
          payment_end_date: terms?.payment_end_date ?? null,
        }
      }),
    }
  },
  'GET get_attribute_lookup_and_type': list('attribute_lookup_type', {
    answers: `name description field_type mandatory_flag lookup_group_id attribute_set version entity_id active
      created_by updated_by`,
    names: { attribute_set: ({ id }, records) => optionsOf(records, id) },
  }),
  'POST mutliple_insert_lift_spare': (call) => {
    const { scope_of_work, lift_spare_parts, delete_flag } = call.body
    // The flag picks one function for the whole request, so the scope of work and the spare parts
    // are stored in the same way.
    const store = toBoolean(delete_flag) ? storeSet : addToSet
    // Anything that is not a list counts as no rows, and entries that are not records are dropped
    // without an error.
    const rows = Array.isArray(lift_spare_parts) ? lift_spare_parts.filter(isRecord) : []
    const work = isRecord(scope_of_work) ? scope_of_work : {}
    // The scope of work names the lift, or else the first spare part does. The stored lift becomes
    // the owner for everything in the request, so a `lift_id` in a later row plays no part in this
    // choice.
    const lift = visibleRow(call, lifts, work.lift_id ?? rows[0]?.lift_id)
    const owner = { lift_id: lift.id }
    // An empty scope of work means that none was sent, so it is not stored. This step comes before
    // the spare parts, so an error here stops the request before they are stored.
    if (Object.keys(work).length) store(call, forAuthor(call, lift, works), [work], owner)
    return { data: store(call, forAuthor(call, lift, parts), rows, owner).map(({ id }) => ({ id })) }
  },
  // Approvers of a lift can complete its job history.
  'POST mutliple_insert_lift_job_history': (call) => {
    const rows = sentRows(answers, call.body)
    const lift = visibleRow(call, lifts, call.body.lift_id ?? rows[0]?.lift_id)
    const decides = decidesOn(call.records, 'Lift', lift.id, call.user.id)
    const table = decides ? unguarded(answers) : forAuthor(call, lift, answers)
    // A `lift_id` beside the rows selects `storeSet`. If only the rows name the lift, they go to
    // `addToSet`.
    const store = call.body.lift_id ? storeSet : addToSet
    const stored = store(call, table, rows, { lift_id: lift.id })
    return { data: stored.map((row) => present(call.records, answers, row)) }
  },

  'GET tpn_number': ({ records }) => ({ data: { cnt: records.all('tpn_number').at(-1)?.id ?? 0 } }),
  'POST tpn_number': (call) => {
    // The row is inserted directly and not through `addRow`, so the right to add is asked for
    // here, before the insert.
    checkRight(call, findTable('tpn_number'), 'add_screen')
    // The table works as a counter: the id of the new row is the number. Reading it with GET
    // returns the last id, or 0 for an empty table, and adds nothing.
    return { data: { id: call.records.insert('tpn_number', {}).id } }
  },
}

/** Adds a lift, which waits for approval if anyone has to approve it. */
function addLift(call: Call, body: unknown): number {
  const added = addRow(call, lifts, readFields(lifts, body))
  // The row must exist first, because its id becomes part of the code: 42 gives `LIFT-0042`, and
  // 12345 gives `LIFT-12345`, since padding does not shorten. A code that was sent is kept. The
  // code is stored before `admit` starts the approval.
  const lift_code = added.lift_code || `LIFT-${String(added.id).padStart(4, '0')}`
  call.records.update('lift', added.id, { lift_code })
  return admit(call.records, 'Lift', added).id
}

/** Returns a lift with the names of its customer and place, which the real service may not send. */
const withNames = ({ records, withProposals }: Call, row: Row) => ({
  ...present(records, lifts, row),
  ...(withProposals && present(records, { ...lifts, record: Object.keys(lifts.names ?? {}) }, row)),
})

/**
 * Returns the active choices of an attribute, or an empty list if it has none.
 */
const optionsOf = (records: Rows, type: unknown) =>
  records
    .where('attribute_lookup', { attribute_lookup_type_id: type, active: true })
    .map(({ id, lookup_name }) => ({ id, lookup_name }))

/**
 * One of the two values is enough to count as an answer. Null and empty text do not count.
 */
const answeredIn = (call: Call, lift: Row) =>
  attributesOf(call, lift).filter(({ value_text, value_des }) => value_text || value_des)

/** Returns all attributes of lifts, with this lift's values. Groups without drive types are not for lifts. */
function attributesOf({ records }: Call, lift: Row): Row[] {
  const own = records.holding('lift_job_history', 'lift_id', lift.id)
  const isOfLifts = ({ lookup_group_id }: Row) =>
    toIds(records.get('attribute_lookup_group', lookup_group_id)?.drive_type).length > 0
  const types = records.where('attribute_lookup_type', { active: true }).filter(isOfLifts)
  // The list starts from the attribute types and not from the stored answers. An attribute without
  // an answer therefore appears with id 0 and null values, and an answer to an inactive attribute
  // is left out. If several answers belong to one attribute, the first is used.
  return types.map((type) => {
    const value = own.find((row) => same(row.attribute_lookup_type_id, type.id))
    return {
      id: toId(value?.id) ?? 0,
      attribute_lookup_type_id: type.id,
      attribute_lookup_group_id: type.lookup_group_id ?? null,
      name: type.name,
      field_type: type.field_type ?? null,
      value_text: value?.value_text ?? null,
      value_des: value?.value_des ?? null,
      attribute_set: optionsOf(records, type.id),
    }
  })
}

/*
 * Checks approval rules by sending requests to a new backend in each test. In the first group,
 * `prepare` sets up two levels and a customer, signs in four users and returns helpers: `open`
 * starts the process, `decide` sends a decision and `settle` calls for the status update. The
 * second group works mostly with records the backend already holds, and covers who sees which
 * record, a rejected contract cancellation and the versions of a quotation.
 */
import { describe, expect, test } from 'vitest'
import { createBackend, type Row } from '../../backend'
import { approvalRequest, decisionOn, signIn } from '../../testing'

describe('approvals', () => {
  /** Creates a customer and two approval levels: first Vikram (2), then Asha (1) and Meera (3). */
  async function prepare(second: 'AND' | 'OR', created_by = 4) {
    // The clock moves on by a second each time it is read, so that no two steps have the same time.
    let moment = Date.now()
    const backend = createBackend({ now: () => new Date((moment += 1000)) })
    const level = (name: string, users_id: number[], condition_apply: string) =>
      backend.insert('approval_list', {
        transaction_type: 'Customer',
        level: name,
        users_id,
        condition_apply,
      })
    level('Level 1', [2], 'OR')
    // `second` sets whether one of Asha and Meera is enough ('OR') or both must approve ('AND').
    // Level 1 has a single user, so its condition makes no difference.
    level('Level 2', [1, 3], second)
    const { id } = backend.insert('customer_dtl', {
      customername: 'Sunrise Towers',
      status: 'Just Created',
      created_by,
    })
    // The order of the roles decides which user ends up in which variable.
    const [asha, vikram, meera, imran] = await Promise.all(
      ['Administrator', 'Manager', 'User', 'Technician'].map((role) => signIn(role, 'acme', backend)),
    )
    // The role must fit the user who sends the request. The default goes with Imran, who is also
    // the default creator, 4.
    const request = (role = 'Technician') => approvalRequest(backend, 'Customer', id, role)
    const open = (call: typeof asha, role?: string) =>
      call?.('POST', '/tapi/approval_process__multiple_insert', request(role))
    const decide = (call: typeof asha, approved_status: string) =>
      call?.(
        'PUT',
        '/tapi/approval_process_multiple_update',
        decisionOn(backend, 'Customer', id, approved_status),
      )
    const settle = () => imran?.('GET', `/tapi/update_customer_status?id=${id}`)
    // A function rather than a value, so that each check reads the row as it is stored at that
    // moment.
    const customer = () => backend.row('customer_dtl', { id })
    return {
      request,
      settle,
      asha,
      vikram,
      meera,
      imran,
      open,
      decide,
      customer,
      status: () => customer().status,
    }
  }

  test('go from level to level', async () => {
    const { asha, vikram, meera, imran, open, decide, customer, status } = await prepare('AND')
    await open(imran)
    // Asha belongs to level 2, and level 1 has not decided yet.
    expect((await decide(asha, 'Approved'))?.status).toBe(403)
    await decide(vikram, 'Approved')
    await decide(meera, 'Approved')
    // With 'AND', Meera's approval alone leaves level 2 open.
    expect(status()).toBe('Just Created')
    await decide(asha, 'Approved')
    // `approved_by` holds the user who gave the last approval, here Asha.
    expect(customer()).toMatchObject({ status: 'Approved', approved_by: 1 })
  })

  test("start after the creator's own level if the creator is an approver", async () => {
    const { asha, vikram, open, decide, status } = await prepare('OR', 2)
    // Asha sends a request made out for the Manager who created the customer, and is refused
    // although she is an approver herself.
    expect((await open(asha, 'Manager'))?.status).toBe(403)
    await open(vikram, 'Manager')
    // Vikram is both the creator and the only approver of level 1, so no decision from him is
    // needed. Level 2 is 'OR', so Asha alone completes it.
    await decide(asha, 'Approved')
    expect(status()).toBe('Approved')
  })

  test.each([
    ['a level is missing', (rows: Row[]) => rows.slice(1)],
    ['someone else is asked', (rows: Row[]) => rows.map((row) => ({ ...row, user_id: 4 }))],
  ])('cannot begin if %s', async (_, change) => {
    const { request, imran } = await prepare('AND')
    // Each case changes one thing in a valid request: the first drops a row, the second names user
    // 4, who is in neither level.
    const approval_process = change(request().approval_process as unknown as Row[])
    const answer = await imran?.('POST', '/tapi/approval_process__multiple_insert', { approval_process })
    expect(answer?.status).toBe(422)
  })

  test('do not count as given if the sender is not an approver', async () => {
    const { request, imran, vikram, decide } = await prepare('AND')
    const approval_process = request().approval_process.map((row) => ({
      ...row,
      approved_status: 'Approved',
      approved_by: 4,
    }))
    await imran?.('POST', '/tapi/approval_process__multiple_insert', { approval_process })
    // Vikram can still decide, which shows that the approvals claimed in the request did not
    // count.
    expect((await decide(vikram, 'Approved'))?.status).toBe(200)
  })

  test('cannot be skipped by saving a record as approved', async () => {
    const { asha } = await prepare('AND')
    const sent = { status: 'Approved', approved_by: 4 }
    const customer = await asha('POST', '/tapi/customer_dtl', {
      customer_dtl: { customername: 'Mill', ...sent },
    })
    // The status and approver that were sent are replaced, even though an administrator saves the
    // record.
    expect(customer.body.data).toMatchObject({ status: 'Just Created', approved_by: null })
  })

  test('end with the first rejection', async () => {
    const { asha, vikram, imran, open, decide, settle, status } = await prepare('OR')
    await open(imran)
    await decide(vikram, 'Rejected')
    // The rejected status is read after this call, whereas the tests above read 'Approved'
    // straight after the last decision.
    await settle()
    expect(status()).toBe('Customer Rejected')
    // Asha's level would have been next, but the rejection at level 1 has closed the process.
    expect((await decide(asha, 'Approved'))?.status).toBe(403)
  })
})

describe('lift care', () => {
  // Lists of lifts and of customers share this helper: a row without a `lift_code` is shown by its
  // customer name.
  const codes = (answer: { body: { data: unknown } }) =>
    (answer.body.data as Row[]).map((row) => row.lift_code ?? row.customername)

  test('lists records by approval state, and shows pending ones to their next approver', async () => {
    const backend = createBackend()
    const [asha, vikram] = [
      await signIn('Administrator', 'acme', backend),
      await signIn('Manager', 'acme', backend),
    ]
    // The address must already contain a '?', because the user ids are appended with '&'. They
    // have to match the caller, 1 for Asha and 2 for Vikram.
    const read = async (call: typeof asha, address: string) => {
      const user = call === asha ? 1 : 2
      return codes(await call('GET', `/tapi/${address}&user_id=${user}&logged_user_id=${user}`))
    }
    expect(await read(asha, 'get_lift_pending_dataset?active=true')).toEqual(['L-901', 'L-902'])
    // Both lifts are pending, but each appears only for the user whose decision is due: L-902 for
    // Asha and L-901 for Vikram.
    expect(await read(asha, 'get_lift_to_be_approve_dataset?active=true')).toEqual(['L-902'])
    expect(await read(vikram, 'get_lift_to_be_approve_dataset?active=true')).toEqual(['L-901'])
    expect(await read(asha, 'get_lift_reject_dataset?active=true')).toEqual(['L-903'])
    expect(await read(asha, 'customer_dtl?active=true&status=rejected')).toEqual(['Old Mill Lofts'])
    const approved = await read(asha, 'get_lift_approved_Dataset?active=true')
    expect(approved).toContain('L-004')
    expect(approved).not.toContain('L-901')
  })

  test("lists records of the user's own branches only, whatever the request asks for", async () => {
    const backend = createBackend()
    const vikram = await signIn('Manager', 'acme', backend)
    const delhi = backend.row('branch', { name: 'Delhi' }).id
    const own = backend.row('users', { id: 2 })
    const names = async (query = '') =>
      codes(await vikram('GET', `/tapi/customer_dtl?active=true&user_id=2${query}`)).join()
    // If Delhi were already the user's own branch, the next check would say nothing about the
    // request's filter.
    expect(own.branch_id).not.toBe(delhi)
    expect(await names(`&secondary_branch[]=${delhi}`)).not.toContain('Lotus Hospital')
    // Keeps the id 2 and adds Delhi to the user's branches, so the stored user, not the query, is
    // what widens the list.
    backend.insert('users', { ...own, secondary_branch: [delhi] })
    expect(await names()).toContain('Lotus Hospital')
  })

  test('lists records that the user has added for another branch', async () => {
    const backend = createBackend()
    const vikram = await signIn('Manager', 'acme', backend)
    const branch = backend.row('branch', { name: 'Delhi' }).id
    await vikram('POST', '/tapi/customer_dtl', {
      customer_dtl: { customername: 'Far Mill', branch, status: 'Approved' },
    })
    const address = '/tapi/customer_dtl?active=true&status=Approved&user_id=2&reporting=2'
    const listed = codes(await vikram('GET', address))
    expect(listed).toContain('Far Mill')
    // This Delhi record was not added by the user, so 'Far Mill' is listed because of who created
    // it and not because of its branch.
    expect(listed).not.toContain('Lotus Hospital')
  })

  test('keeps a contract in force when its cancellation is rejected', async () => {
    const backend = createBackend()
    const asha = await signIn('Administrator', 'acme', backend)
    const transaction_type = 'Contract'
    backend.insert('approval_list', {
      transaction_type,
      level: 'Level 1',
      users_id: [1],
      condition_apply: 'OR',
    })
    const contract = backend.rows('contract_details')[0]!
    // Signed in as the Manager, because the request below is made out for that role.
    const imran = await signIn('Manager', 'acme', backend)
    await asha('PUT', `/tapi/contract_details/${contract.id}`, {
      contract_details: { cancel_flag: true, cancellation_date: '2030-01-01' },
    })
    const request = approvalRequest(backend, transaction_type, contract.id, 'Manager')
    await imran('POST', '/tapi/approval_process__multiple_insert', request)
    const rejection = decisionOn(backend, transaction_type, contract.id, 'Rejected')
    await asha('PUT', '/tapi/approval_process_multiple_update', rejection)
    await asha('GET', `/tapi/update_contract_status?contract_id=${contract.id}`)
    const { status, cancel_flag } = backend.row('contract_details', { id: contract.id })
    // The contract keeps the status it had before, while the `cancel_flag` from the request stays
    // set.
    expect([status, cancel_flag]).toEqual([contract.status, true])
  })

  test('keeps every version of a set of rows, and logs the new ones', async () => {
    const backend = createBackend()
    const call = await signIn('Administrator', 'acme', backend)
    const { id } = backend.insert('quotation_details', { quotation_no: 'Q-1', version: 1, entity_id: 1 })
    const store = (basic_value: number, nextVersion?: number) =>
      call('POST', '/tapi/multipleInsert/AmcPeriod', {
        amc_period_bulk: [{ quotation_detail_id: id, lift_id: 1, basic_value }],
        quotation_detail_id: id,
        nextVersion,
      })
    // Saves four times in order. Without a version, 20 replaces 10 within version 1. The first 30
    // starts version 2, and sending it again adds no further row.
    for (const sent of [[10], [20], [30, 2], [30, 2]] as [number, number?][]) await store(...sent)
    const rows = backend.rows('amc_period').filter((row) => row.quotation_detail_id === id)
    expect(rows.map(({ version, basic_value }) => [version, basic_value])).toEqual([
      [1, 20],
      [2, 30],
    ])
    expect(backend.rows('quotation_details').at(-1)).toMatchObject({ version: 2 })
    const noted = backend
      .rows('creation_log')
      .filter((row) => row.transaction_type === 'Quotation' && row.transaction_type_id === id)
    // `toMatchObject` also compares the length of an array, so version 2 must be logged exactly
    // once although it was sent twice, and version 1 not at all.
    expect(noted).toMatchObject([{ version: 2 }])
  })
})

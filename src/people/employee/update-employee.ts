import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { dayjs, STORED_MOMENT } from '@/kit/values/dates'
import { sameId, sameValues, toId, type Id } from '@/kit/values/ids'
import { sameText } from '@/kit/values/same-text'
import { isOn } from '@/kit/values/switches'
import { listOf, rowsOrNone } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { global_push_toast } from '@/kit/messages/toast'
import { ifFound, ifListed } from '@/kit/requests/rejections'
import { ExplainedError, withReason } from '@/kit/requests/save-failure'
import { sharedForm } from '@/kit/requests/shared-record'
import { keepInHistory } from '../history'
import { accountWith, findOwnAccount, ownAccount } from '../users/account-with'
import { changedPlace, moveAccounts, type Move } from '../users/move-account'
import { changedEmployee } from './employee-body'
import { employeeForm, type EmployeeForm, type EmployeeRecord } from './employee-form'
import { historyRow } from './history-row'

const readEmployee = async (id: Id): Promise<EmployeeRecord> =>
  (await $tenant.get(path`employee/${id}`)).data.data

/**
 * Turns the list of appraisers into an object. Lists are merged if two people change them, but appraisers
 * have an order.
 */
const asShared = ({ appraisers, ...form }: EmployeeForm) => ({
  ...form,
  appraisers: Object.fromEntries(appraisers.entries()),
})

/**
 * Returns a function that saves the form. Changes that others have made to other fields since the record was
 * opened are kept. If the employee gets a new head, the old reporting line is added to the history.
 */
export function employeeUpdater(opened: EmployeeRecord) {
  const shared = sharedForm(
    {
      read: () => readEmployee(opened.id),
      formOf: (record) => asShared(employeeForm(record)),
      named: {
        name: 'the name',
        email: 'the email address',
        mobile: 'the mobile numbers',
        bank_details: 'the bank accounts',
        reporting_to: 'the reporting line',
      },
      others: 'other details',
    },
    opened,
  )
  /** The record before the first attempt to save, kept for retries. */
  let former: EmployeeRecord | undefined

  return async function update(form: EmployeeForm) {
    const { saved, place } = await shared.change(asShared(form), async (merged, now) => {
      const email = merged.email.trim()
      // Users who may not look this up can still save.
      if (!sameText(email, now.email) && (await ifListed(isEmailTaken(now, email))))
        throw new ExplainedError(`${email} is already in use. Enter another email address.`)
      former ??= now
      const entries = { ...merged, appraisers: Object.values(merged.appraisers) }
      const employee = changedEmployee(entries, now, session.text('USER_ID'))
      const { data } = await $tenant.put(path`employee/${opened.id}`, { employee })
      return { saved: data.data as EmployeeRecord, place: changedPlace(former, employee) }
    })
    const before = former ?? opened

    if (isOn(saved.is_user)) void followInAccount(before, saved, place)
    if (form.tbd)
      reportFailure(
        keepPosition(opened.id),
        'The reportees and appraisees of the TBD position could not be saved.',
      )

    const employee_history = historyRow(before, saved, form)
    const forget = () => (former = undefined)
    if (employee_history)
      await keepInHistory($tenant.post('employee_histories', { employee_history }), forget)
    else forget()
  }
}

/** Reports the failure of a step that the form does not wait for. */
function reportFailure(step: Promise<unknown>, failure: string) {
  step.catch((error) => {
    logFailure('Update employee', error)
    global_push_toast('error', withReason(failure, error))
  })
}

/**
 * Whether another employee has the new email. If the employee has a user account, it gets this email, too, so
 * no other account may have it.
 */
async function isEmailTaken({ id, email: former }: EmployeeRecord, email: string) {
  const params = { entity_id: session.text('ENTITY_ID') }
  const namesakes = await rowsOrNone<{ id: Id }>($tenant.get(path`validate_mail/${email}`, { params }))
  const account = former ? await accountWith(String(former)) : undefined
  const other = account && (await accountWith(email))
  return namesakes.some((one) => !sameId(one.id, id)) || Boolean(other && !sameId(other.id, account.id))
}

/** Updates the user account of a saved employee. If this fails, the user can try again. */
async function followInAccount(loaded: EmployeeRecord, saved: EmployeeRecord, place: Move['place']) {
  try {
    await updateAccount(loaded, saved, place)
  } catch (error) {
    logFailure('Account of an employee', error)
    global_push_toast('error', withReason('The user account could not be updated.', error), {
      name: 'Try again',
      async run() {
        // The employee may have been changed again since then.
        const now = await readEmployee(saved.id).catch(() => ({}))
        await followInAccount(loaded, { ...saved, ...now }, place)
      },
    })
  }
}

/**
 * Updates the user account with the employee's email, head, place, secondary branches and secondary routes.
 */
async function updateAccount(loaded: EmployeeRecord, saved: EmployeeRecord, place: Move['place']) {
  const { id, email, secondary_branch, secondary_route } = saved
  if (loaded.email && loaded.email !== email) {
    const account = await ownAccount({ id, email: String(loaded.email) })
    // The server may expect the email with or without the wrapper.
    if (account) await $tenant.put(path`users/${account.id}`, { email, user: { email } })
  }
  const head = toId(saved.reporting_to)
  const isMoved = !sameId(toId(loaded.reporting_to), head)
  const employee = { id, name: String(saved.name), email: String(email) }
  void moveAccounts([{ employee, head: isMoved ? head : null, place }])
  const { account, left } = await findOwnAccount({ id, email: String(email) })
  if (account) {
    const user_update = { secondary_branch, secondary_route }
    await $tenant.put(path`users_update_secondarybranch/${account.email}`, { user_update })
  } else if (left && !sameValues(loaded, saved, 'secondary_branch', 'secondary_route')) {
    global_push_toast('warning', left)
  }
}

/**
 * Saves who reports to a TBD position, and whom it appraises and reviews, for the employee who takes it over.
 */
async function keepPosition(id: Id) {
  const answer = await ifFound($tenant.get(path`get_reporting_id/${id}`))
  const {
    employee_appraiser1 = [],
    employee_appraiser2 = [],
    employee_appraiser3 = [],
    employee_reviewer = [],
  } = answer?.data ?? {}
  await $tenant.put(path`employee/${id}`, {
    employee: {
      reportees_list: answer ? listOf<{ id: Id }>(answer).map((reportee) => reportee.id) : [],
      appraiser_1_tbd_list: employee_appraiser1,
      appraiser_2_tbd_list: employee_appraiser2,
      appraiser_3_tbd_list: employee_appraiser3,
      reviewer_tbd_list: employee_reviewer,
      tbd: true,
      tbd_date: dayjs().format(STORED_MOMENT),
    },
  })
}

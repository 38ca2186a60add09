import { $tenant } from '@/frame/http'
import { session } from '@/frame/session'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { sendAll } from '@/kit/requests/requests'
import { resumable } from '@/kit/requests/chain'
import { wasRefused } from '@/kit/requests/create-once'
import { sameId, type Id } from '@/kit/values/ids'
import type { RatingLevel } from '../scorecard/rating-set'
import { readTargets, type Pair } from './read-targets'
import {
  dailyRows,
  dynamicRows,
  expectedRows,
  headersAndClosings,
  levelRows,
  type CreatedTarget,
  type TargetChoice,
} from './target-bodies'
import type { TargetKind } from './target-kinds'
import type { AssignedTarget, TargetRow } from './target-record'

/** The back end has said no without an error. */
export class TargetRefusal extends Error {}

interface TargetSave {
  kind: TargetKind
  loaded: readonly AssignedTarget[]
  rows: readonly TargetRow[]
  levels: readonly RatingLevel[]
  choice: TargetChoice
}

/**
 * Stores new targets, step by step: a target ends only once its successor is there, and a save that has stopped goes on
 * where it stopped, with the values as they stand then. Nothing to store answers null.
 */
export function targetSave({ kind, loaded, rows, levels, choice }: TargetSave) {
  const { headers, closings } = headersAndClosings(loaded, kind, choice)
  if (!headers.length) return null
  let created: CreatedTarget[] = []
  let ending = closings
  let tried = false
  const sends = () => rows.map((row) => [row.levels, row.expected_change, row.base_target_toggle])

  const steps = [
    { failure: 'The new targets could not be stored.', run: createHeaders },
    {
      failure: 'The new targets are stored, but the old ones have not ended yet.',
      run: async () => {
        const { failed } = await sendAll(ending, end)
        ending = failed.map(({ item }) => item)
        if (failed.length) throw failed[0]!.error
      },
    },
    ...(choice.frequency === 'Daily'
      ? []
      : [
          {
            failure: 'The new targets are stored, but their expected changes are missing.',
            sends,
            run: () =>
              $tenant.post('expected_target_multiple_insert', {
                expected_target: expectedRows(rows, choice),
              }),
          },
        ]),
    { failure: 'The new targets are stored, but their values are missing.', sends, run: storeLevels },
    ...(kind.single
      ? [
          {
            failure: 'The new targets are stored, but the values of single periods are missing.',
            sends,
            run: async () => {
              await switchOff(
                'updatefalse_dynamic_rating',
                created.map(({ id }) => id),
              )
              const dynamic_rating = dynamicRows(created, rows, levels)
              await $tenant.post('dynamic_rating_bulkrecord', { dynamic_rating })
            },
          },
        ]
      : []),
  ]

  async function createHeaders() {
    if (!tried && kind.first) await prepare(kind.first, loaded, choice)
    if (tried) created = await findCreated(headers)
    const missing = headers.filter(
      ({ emp_id, kpi_id }) =>
        !created.some((one) => sameId(one.emp_id, emp_id) && sameId(one.kpi_id, kpi_id)),
    )
    if (!missing.length) return
    tried = true
    try {
      if (kind.single) await createEach(missing, created)
      else created.push(...(await createAll(missing)))
    } catch (error) {
      if (!created.length && isRefusal(error)) tried = false
      throw error
    }
  }

  async function storeLevels() {
    const set_target_id = created.map(({ id }) => id)
    if (kind.single) {
      await switchOff('updatefalse_monthly_target', set_target_id)
      const monthly_target = levelRows(created, rows, levels, kind, choice)
      return $tenant.post('monthly_target_bulkrecord', { monthly_target })
    }
    if (choice.frequency === 'Daily') {
      await $tenant.get('updatefalse_daily_target_multiple', { params: { set_target_id } })
      const daily_target = dailyRows(created, rows, levels, choice)
      return $tenant.post('daily_target_multiple_insert', { daily_target })
    }
    await $tenant.post('updatefalse_monthly_target_multiple', { set_target_id })
    const monthly_target = levelRows(created, rows, levels, kind, choice)
    return $tenant.post('monthly_target_multiple_insert', { monthly_target })
  }

  const { run } = resumable(steps)
  return {
    run,
    /** Whether a new target is there already, be it without its values. */
    get hasBegun() {
      return created.length > 0
    },
  }
}

/** The back end has said no, with or without an error. */
export const isRefusal = (error: unknown) => error instanceof TargetRefusal || wasRefused(error)

type Header = ReturnType<typeof headersAndClosings>['headers'][number]

async function createAll(headers: readonly Header[]): Promise<CreatedTarget[]> {
  const { data } = await $tenant.post('set_target_multiple_insert', { set_target: headers })
  if (data.status === true) throw new TargetRefusal('Try Again Later!')
  return data.data
}

/** What has been created counts, even when the rest has failed. */
async function createEach(headers: readonly Header[], created: CreatedTarget[]) {
  const { done, failed } = await sendAll(headers, (set_target) => $tenant.post('set_target', { set_target }))
  created.push(
    ...done.map(({ item: { emp_id, kpi_id }, answer }) => ({ id: answer.data.data.id, emp_id, kpi_id })),
  )
  if (failed.length) throw failed[0]!.error
}

/** Former values of new targets, if there are any, count no more. */
async function switchOff(address: string, ids: readonly Id[]) {
  const { failed } = await sendAll(ids, (set_target_id) =>
    $tenant.get(address, { params: { set_target_id } }),
  )
  if (failed.length) throw failed[0]!.error
}

/** Some changes begin with a word to the back end; they go on whatever it answers. */
async function prepare(address: string, loaded: readonly AssignedTarget[], { year, from }: TargetChoice) {
  const [first] = loaded
  const params =
    address === 'monthly_actual_inactive'
      ? { emp_id: first?.employee_id, kpi_id: first?.kpi_id, active_year: year }
      : {
          emp_id: loaded.map(({ employee_id }) => employee_id),
          kpi_id: loaded.map(({ kpi_id }) => kpi_id),
          year,
          entity_id: session.text('ENTITY_ID'),
          effective_to: from,
        }
  await $tenant.get(address, { params }).catch((error) => logFailure(address, error))
}

/** The new targets, when they were stored although their answer was lost. */
async function findCreated(headers: readonly Header[]): Promise<CreatedTarget[]> {
  const pairs: Pair[] = headers.map(({ emp_id, kpi_id }) => ({ employee_id: emp_id, kpi_id }))
  const current = await readTargets({ read: 'year' } as TargetKind, pairs, headers[0]!.year)
  return headers.flatMap(({ emp_id, kpi_id, effective_from, frequency, vr_set_target_id: before }) => {
    const found = current.find(
      (target) =>
        sameId(target.employee_id, emp_id) &&
        sameId(target.kpi_id, kpi_id) &&
        target.vr_set_target_effective_from === effective_from &&
        target.vr_set_target_frequency === frequency &&
        !sameId(target.vr_set_target_id, before),
    )
    return found?.vr_set_target_id ? [{ id: found.vr_set_target_id, kpi_id, emp_id }] : []
  })
}

interface Closing {
  effective_to: string
  vr_set_target_id: Id
}

/** Ends a target and notes that; a missing line in the history troubles nobody. */
async function end(set_target: Closing) {
  const { data } = await $tenant.put(path`set_target/${set_target.vr_set_target_id}`, { set_target })
  const { id, kpi_id, emp_id, dept_id, sub_debpt_id, effective_from, effective_to, frequency, year } =
    data.data
  const settarget_history = {
    set_target_id: id,
    kpi_id,
    emp_id,
    dept_id,
    sub_debpt_id,
    effective_from,
    effective_to,
    frequency,
    year,
    updated_by: session.text('USER_ID'),
    entity: session.text('ENTITY_ID'),
  }
  $tenant
    .post('settarget_history', { settarget_history })
    .catch((error) => logFailure('Target history', error))
}

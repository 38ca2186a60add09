import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { noneIfMissing } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { sendAll } from '@/kit/requests/send-all'
import { resumable } from '@/kit/requests/chain'
import { ifListed, wasRejected } from '@/kit/requests/rejections'
import { refreshed } from '@/kit/requests/shared-record'
import { sameId, sameValues, type Id } from '@/kit/values/ids'
import type { RatingLevel } from '../scorecard/rating-set'
import { switchOffAll } from '../switch-off'
import { targetsOfYear, type Pair } from './read-targets'
import {
  dailyRows,
  expectedRows,
  headersAndClosings,
  levelRows,
  type CreatedTarget,
  type TargetChoice,
} from './target-bodies'
import type { TargetKind } from './target-kinds'
import type { AssignedTarget, TargetRow } from './target-record'
import { TargetRefusal } from './target-storage'

/** The number of daily values in a request. The server may reject those of a whole year for many employees. */
const PORTION = 1000

interface TargetSave {
  kind: TargetKind
  loaded: readonly AssignedTarget[]
  rows: readonly TargetRow[]
  levels: readonly RatingLevel[]
  choice: TargetChoice
}

/**
 * Returns a save of new targets, or null if there is nothing to save. Old targets end only after the new ones
 * are created. After an error, `run` continues where it stopped, with the latest values.
 */
export function targetSave({ kind, loaded, rows, levels, choice }: TargetSave) {
  const { headers, replaced, closings } = headersAndClosings(loaded, kind, choice)
  if (!headers.length) return null
  let created: CreatedTarget[] = []
  let ending = closings
  let tried = false
  let loss = ''
  const sends = () => rows.map((row) => [row.levels, row.expected_change, row.base_target_toggle])

  const steps = [
    { failure: 'The new targets could not be saved.', run: createHeaders },
    {
      failure: 'The new targets are saved, but the old ones have not ended yet.',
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
            failure: 'The new targets are saved, but their expected changes are missing.',
            sends,
            run: () =>
              $tenant.post('expected_target_multiple_insert', {
                expected_target: expectedRows(rows, choice),
              }),
          },
        ]),
    { failure: 'The new targets are saved, but their values are missing.', sends, run: storeLevels },
    {
      failure: 'The new targets are saved, but the values of single periods are missing.',
      sends,
      run: () => kind.stores.storePeriods?.(created, rows, levels),
    },
  ]

  async function createHeaders() {
    if (!tried) {
      await refuseReplacing(replaced, choice.year)
      loss = (await kind.prepare?.(loaded, choice)) ?? ''
    }
    if (tried) created = await findCreated(headers)
    const missing = headers.filter(
      ({ emp_id, kpi_id }) =>
        !created.some((one) => sameId(one.emp_id, emp_id) && sameId(one.kpi_id, kpi_id)),
    )
    if (!missing.length) return
    tried = true
    try {
      await kind.stores.create(missing, created)
    } catch (error) {
      if (!created.length && isRefusal(error)) tried = false
      throw error
    }
  }

  async function storeLevels() {
    const set_target_id = created.map(({ id }) => id)
    if (choice.frequency === 'Daily') {
      // A failed attempt may have saved some of the days, so a retry includes all targets.
      await switchOffAll(new Set(set_target_id), 'updatefalse_daily_target_multiple', (batch) => ({
        set_target_id: batch,
      }))
      const days = dailyRows(created, rows, levels, choice)
      for (let sent = 0; sent < days.length; sent += PORTION)
        await $tenant.post('daily_target_multiple_insert', { daily_target: days.slice(sent, sent + PORTION) })
      return
    }
    return kind.stores.storeValues(set_target_id, levelRows(created, rows, levels, kind, choice))
  }

  const { run } = resumable(steps)
  return {
    run,
    /** Whether a new target has been created, even if its values are still missing. */
    get hasBegun() {
      return created.length > 0
    },
    /** The message about what was given up for new targets that have not been created. */
    get loss() {
      return created.length ? '' : loss
    },
  }
}

/** Whether the save was rejected, with or without an error status. */
export const isRefusal = (error: unknown) => error instanceof TargetRefusal || wasRejected(error)

/** Throws if the save would replace targets that others have set in the meantime. A retry replaces them. */
async function refuseReplacing(targets: readonly AssignedTarget[], year: string) {
  const known = new Set(targets.map(({ vr_set_target_id: id }) => String(id)))
  const now = await refreshed(targets, () => targetsOfYear(targets, year))
  const newer = now.filter(({ vr_set_target_id: id }) => id && !known.has(String(id)))
  const others = targets.filter((target) => {
    const other = newer.find(
      ({ employee_id, kpi_id }) => sameId(employee_id, target.employee_id) && sameId(kpi_id, target.kpi_id),
    )
    // The next attempt replaces their target, but keeps the days that are not edited here.
    if (other) {
      target.vr_set_target_id = other.vr_set_target_id
      target.vr_daily_target_dataset = other.vr_daily_target_dataset
    }
    return other
  })
  if (!others.length) return
  const names = others.map(
    ({ emp_full_name, kpi_name_with_code }) => `${emp_full_name}, ${kpi_name_with_code}`,
  )
  throw new TargetRefusal(
    `Someone else has set these targets in the meantime: ${names.join('; ')}. Save again to replace their targets with yours.`,
  )
}

/**
 * Finds the targets that the new ones of this year replace, because those on the screen can belong to other years.
 * These must not end, or their year would lose its figures. If the server rejects the request, nothing changes.
 */
export async function keepOtherYears(targets: readonly AssignedTarget[], year: string) {
  const current = await ifListed(noneIfMissing(targetsOfYear(targets, year)))
  if (!current) return
  for (const target of targets) {
    const own = current.find((one) => sameValues(one, target, 'employee_id', 'kpi_id'))
    const id = own?.vr_set_target_id || null
    if (sameId(id ?? 0, target.vr_set_target_id || 0)) continue
    // Otherwise, the user is warned first: someone else has set it, or it has a different frequency.
    const isExpected =
      target.vr_set_target_year &&
      target.vr_set_target_year !== year &&
      own?.vr_set_target_frequency === target.vr_set_target_frequency
    Object.assign(target, { vr_set_target_id: isExpected ? id : null, vr_set_target_year: year })
  }
}

type Header = ReturnType<typeof headersAndClosings>['headers'][number]

/** Returns the new targets that were created although the response was lost. */
async function findCreated(headers: readonly Header[]): Promise<CreatedTarget[]> {
  const pairs: Pair[] = headers.map(({ emp_id, kpi_id }) => ({ employee_id: emp_id, kpi_id }))
  const current = await targetsOfYear(pairs, headers[0]!.year)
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

/** Ends a target, then adds an entry to its history in the background. Errors there are only logged. */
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

import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { sendAll } from '@/kit/requests/send-all'
import type { Id } from '@/kit/values/ids'
import { isOn } from '@/kit/values/switches'
import type { RatingLevel } from '../scorecard/rating-set'
import { switchOff } from '../switch-off'
import { dynamicRows, type CreatedTarget } from './target-bodies'
import type { TargetRow } from './target-record'

/** Thrown if targets cannot be saved, although no request has failed. */
export class TargetRefusal extends Error {}

export interface NewTarget {
  emp_id: Id
  kpi_id: Id
}

/** How new targets are sent to the server. */
export interface TargetStorage {
  /** Whether new targets belong to the year in which they begin, instead of the selected year. */
  followsStart?: boolean
  /** Returns the entity for the new records, if it has to be sent. */
  owner(): object
  /** Creates targets and adds them to `created`. If it fails, some may have been created. */
  create(targets: readonly NewTarget[], created: CreatedTarget[]): Promise<void>
  /** Saves the values of new targets, and replaces any that were saved before. */
  storeValues(ids: readonly Id[], monthly_target: readonly object[]): Promise<unknown>
  /** Saves the values of single periods separately, if this is necessary. */
  storePeriods?(
    created: readonly CreatedTarget[],
    rows: readonly TargetRow[],
    levels: readonly RatingLevel[],
  ): Promise<unknown>
  done: string
}

export const together: TargetStorage = {
  owner: () => ({ entity: session.text('ENTITY_ID') }),
  async create(set_target, created) {
    const { data } = await $tenant.post('set_target_multiple_insert', { set_target })
    if (isOn(data.status)) throw new TargetRefusal('Try Again Later!')
    created.push(...data.data)
  },
  async storeValues(set_target_id, monthly_target) {
    await $tenant.post('updatefalse_monthly_target_multiple', { set_target_id })
    return $tenant.post('monthly_target_multiple_insert', { monthly_target })
  },
  done: 'Target Assigned Successfully.',
}

async function switchOffEach(address: string, ids: readonly Id[]) {
  const { failed } = await sendAll(ids, (set_target_id) => switchOff(address, { set_target_id }))
  if (failed.length) throw failed[0]!.error
}

/** Sends one request for each target, without an entity: that of the employee applies. */
export const oneByOne: TargetStorage = {
  followsStart: true,
  owner: () => ({}),
  async create(targets, created) {
    const { done, failed } = await sendAll(targets, (set_target) =>
      $tenant.post('set_target', { set_target }),
    )
    created.push(
      ...done.map(({ item: { emp_id, kpi_id }, answer }) => ({ id: answer.data.data.id, emp_id, kpi_id })),
    )
    if (failed.length) throw failed[0]!.error
  },
  async storeValues(ids, monthly_target) {
    await switchOffEach('updatefalse_monthly_target', ids)
    return $tenant.post('monthly_target_bulkrecord', { monthly_target })
  },
  async storePeriods(created, rows, levels) {
    await switchOffEach(
      'updatefalse_dynamic_rating',
      created.map(({ id }) => id),
    )
    const dynamic_rating = dynamicRows(created, rows, levels)
    return $tenant.post('dynamic_rating_bulkrecord', { dynamic_rating })
  },
  done: 'Target assigned Successfully.!',
}

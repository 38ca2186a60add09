import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { rowsOrNone } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'
import type { EscalationLevel } from './escalation-rows'

/** Codes of the scenarios that other screens rely on. */
export type ScenarioCode = 'ES001' | 'ES004' | 'ES009'

export interface EscalationSetUp {
  mail_config: Switch
  esclation_config: Switch
  /** The people the scenario does not apply to. */
  users: Id[] | null
  esclation_details: EscalationLevel[] | null
}

type Switch = boolean | number | string | null

/** Returns a scenario's set-up: null if it has none, undefined if the organisation has no such scenario. */
export async function readSetUp(
  code: ScenarioCode,
  entity = session.text('ENTITY_ID'),
): Promise<EscalationSetUp | null | undefined> {
  const [scenario] = await rowsOrNone<{ id: Id }>(
    $tenant.get(path`get_scenarios/${code}?entity_id=${entity}`),
  )
  if (!scenario) return undefined
  const setUps = $tenant.get(path`esclation_get_all_scenarios/${scenario.id}`)
  return (await rowsOrNone<EscalationSetUp>(setUps))[0] ?? null
}

import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { rowsOrNone } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'
import { isOn } from '@/kit/values/switches'

/** The scenario that decides whether users are emailed about their account. */
const SCENARIO = 'ES002'

/** Whether the tenant emails users about their account. Returns `unset` if that is unknown. */
export async function readMailSwitch(unset: boolean): Promise<boolean> {
  try {
    const entity_id = session.text('ENTITY_ID')
    const scenarios = $tenant.get(path`get_scenarios/${SCENARIO}`, { params: { entity_id } })
    const [scenario] = await rowsOrNone<{ id: Id }>(scenarios)
    if (!scenario) return unset
    const setUps = $tenant.get(path`esclation_get_all_scenarios/${scenario.id}`)
    const [setUp] = await rowsOrNone<{ mail_config: unknown }>(setUps)
    return setUp ? isOn(setUp.mail_config) : unset
  } catch (error) {
    logFailure('Mail switch', error)
    return unset
  }
}

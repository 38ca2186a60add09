/*
 * Loads scenarios as a record list, and can find the active ones by trying one code after another.
 */
import { $tenant } from '@/frame/requests/http'
import { useRecordList, type NamedRecord } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import { rowsOrNone } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { sameId } from '@/kit/values/ids'
import { codeAfter, LAST_FIXED } from './scenario-code'

export interface Scenario extends NamedRecord {
  code: string | null
}

export const scenarioColumns = [
  { text: 'Scenario', value: 'name' },
  { text: 'Code', value: 'code' },
]

/** Loads the active or inactive scenarios. If the server does not list them, finds them by their codes. */
export const useScenarios = (active = true) =>
  useRecordList<Scenario>(path`scenarios?active=${active}&entity_id=${session.text('ENTITY_ID')}`, {
    instead: active ? findByCode : () => [],
  })

async function findByCode(): Promise<Scenario[]> {
  // The numbers 0 to 8 become the codes ES001 to ES009. All are tried, because these may have
  // gaps.
  const numbers = Array.from({ length: LAST_FIXED }, (_, before) => before)
  const found = (await Promise.all(numbers.map(readAfter))).flat()
  const isKnown = ({ id }: Scenario) => found.some((scenario) => sameId(scenario.id, id))
  // Goes on from ES010 and stops at the first code that brings nothing new. Ignoring known
  // scenarios also ends the loop if the server repeats one.
  for (let number = LAST_FIXED; ; number++) {
    const next = (await readAfter(number)).filter((scenario) => !isKnown(scenario))
    if (next.length === 0) break
    found.push(...next)
  }
  return Promise.all(
    found.map(async ({ id }) => {
      // The full record is read by its id. Placing `id` last keeps the one from the search.
      const { data } = await $tenant.get<{ data: Scenario }>(path`scenarios/${id}`)
      return { ...data.data, id }
    }),
  )
}

/** Returns the scenarios with the code after a number. */
const readAfter = (number: number) =>
  rowsOrNone<Scenario>(
    $tenant.get(path`get_scenarios/${codeAfter(number)}?entity_id=${session.text('ENTITY_ID')}`),
  )

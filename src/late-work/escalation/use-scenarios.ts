import { reactive } from 'vue'
import { $tenant } from '@/frame/requests/http'
import { useRecordList, type NamedRecord } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import { useListedRows, type ListAnswer, type ListedRows } from '@/kit/lists/listed-rows'
import { wasRejected } from '@/kit/requests/rejections'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'

export interface Scenario extends NamedRecord {
  code: string | null
}

export const scenarioColumns = [
  { text: 'Scenario', value: 'name' },
  { text: 'Code', value: 'code' },
]

const addressOf = (active: boolean) => path`scenarios?active=${active}&entity_id=${session.text('ENTITY_ID')}`

export const useScenarios = (active = true) => useRecordList<Scenario>(addressOf(active))

/** Codes of the scenarios that other screens and emails rely on. */
const CODES_IN_USE = ['ES001', 'ES002', 'ES003', 'ES004', 'ES009']

async function readInUse(): Promise<Scenario[]> {
  const entity = session.text('ENTITY_ID')
  const found = await Promise.all(
    CODES_IN_USE.map((code) => $tenant.get(path`get_scenarios/${code}?entity_id=${entity}`)),
  )
  return Promise.all(
    found
      .flatMap((answer) => listOf<Scenario>(answer))
      .map(async ({ id }) => {
        const { data } = await $tenant.get<{ data: Scenario }>(path`scenarios/${id}`)
        return { ...data.data, id }
      }),
  )
}

/** Loads the scenarios to set up. If the server does not list them, loads those in use one by one. */
export function useScenariosToSetUp() {
  const { show, ...listed } = useListedRows<Scenario>('Scenarios')

  async function ask(): Promise<ListAnswer<Scenario>> {
    try {
      return await $tenant.get(addressOf(true))
    } catch (error) {
      if (!wasRejected(error)) throw error
      return { data: { data: await readInUse() } }
    }
  }
  const readAgain = () => show(ask())
  void readAgain()

  return reactive({ ...listed, readAgain }) as ListedRows<Scenario>
}

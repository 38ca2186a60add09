/*
 * Requests the scenarios for the entity id that the session holds when `useScenarios` is called,
 * and only active ones unless told otherwise.
 */
import { useRecordList, type NamedRecord } from '@/frame/record-list'
import { session } from '@/frame/session'
import { path } from '@/kit/requests/path'

export interface Scenario extends NamedRecord {
  code: string | null
}

export const scenarioColumns = [
  { text: 'Scenario', value: 'name' },
  { text: 'Code', value: 'code' },
]

export const useScenarios = (active = true) =>
  useRecordList<Scenario>(path`scenarios?active=${active}&entity_id=${session.text('ENTITY_ID')}`)

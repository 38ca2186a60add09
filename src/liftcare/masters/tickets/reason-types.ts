import { $api } from '@/frame/requests/http'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { accepted } from '../sets/accepted'

/** The types of reasons. All reasons of a type are saved together. */
export const REASON_TYPES = ['Cancellation', 'Demerger', 'Pause-Yet_to_Repair', 'Pause-Shutdown']

export interface ReasonLine {
  reason: string
}

export async function readReasons(type: string, entity: number | null): Promise<ReasonLine[]> {
  if (!REASON_TYPES.includes(type)) throw new Error(`There is no type of reason named ${type}`)
  return listOf(await $api.get(path`get_reasons_edit_data/${type}/${entity}`))
}

export const createReasons = (type: string, entity: number | null, lines: readonly ReasonLine[]) =>
  accepted(
    $api.post('create_reasons', {
      reason: lines.map(({ reason }) => ({ reason, reason_type: type, entity_id: entity })),
    }),
  )

/** Returns the lines that are missing from `others`. If a line occurs twice, `others` needs it twice, too. */
export function reasonsWithout(lines: readonly ReasonLine[], others: readonly ReasonLine[]): ReasonLine[] {
  const left = others.map(({ reason }) => reason)
  return lines.filter(({ reason }) => {
    const place = left.indexOf(reason)
    if (place >= 0) left.splice(place, 1)
    return place < 0
  })
}

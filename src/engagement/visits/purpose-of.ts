import { readActiveRecords, type NamedRecord } from '@/frame/requests/record-list'
import { answerOr } from '@/kit/requests/shared-record'
import { isBlank, sameId, type Id } from '@/kit/values/ids'
import type { Attendance } from './visit'

type Purpose = Pick<Attendance, 'visittype_id' | 'pomeeting_id'>

export const noPurpose = (): Purpose => ({ visittype_id: '', pomeeting_id: '' })

/** Returns the purpose of a visit with its visit type, which stays empty if it cannot be loaded. */
export async function purposeOf(pomeeting_id: Id | null): Promise<Purpose> {
  if (isBlank(pomeeting_id)) return noPurpose()
  const purposes = await answerOr([], () =>
    readActiveRecords<NamedRecord & { visittype_id: Id | null }>('purposeofmeeting'),
  )
  const visittype_id = purposes.find(({ id }) => sameId(id, pomeeting_id))?.visittype_id
  return { pomeeting_id, visittype_id: visittype_id ?? '' }
}

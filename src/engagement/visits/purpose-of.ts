import { computed, ref, shallowRef } from 'vue'
import { readActiveRecords, type NamedRecord } from '@/frame/requests/record-list'
import { latestOnly } from '@/kit/requests/latest-only'
import { answerOr } from '@/kit/requests/shared-record'
import { isBlank, sameId, type Id } from '@/kit/values/ids'
import type { Attendance, Visit } from './visit'

type Purpose = Pick<Attendance, 'visittype_id' | 'pomeeting_id'>

const noPurpose = (): Purpose => ({ visittype_id: '', pomeeting_id: '' })

/** Returns the purpose of a visit with its visit type, which stays empty if it cannot be loaded. */
export async function purposeOf(pomeeting_id: Id | null): Promise<Purpose> {
  if (isBlank(pomeeting_id)) return noPurpose()
  const purposes = await answerOr([], () =>
    readActiveRecords<NamedRecord & { visittype_id: Id | null }>('purposeofmeeting'),
  )
  const visittype_id = purposes.find(({ id }) => sameId(id, pomeeting_id))?.visittype_id
  return { pomeeting_id, visittype_id: visittype_id ?? '' }
}

/** Provides `attend`, which opens the attendance dialog for a visit and then loads its purpose. */
export function useAttended<Attended extends Visit>(readPurpose: (visit: Attended) => Promise<Purpose>) {
  const attended = shallowRef<Attended | null>(null)
  const purpose = ref(noPurpose())
  const latest = latestOnly()

  async function attend(visit: Attended) {
    attended.value = visit
    purpose.value = noPurpose()
    const found = await latest(readPurpose(visit))
    if (found) purpose.value = found
  }
  return { attended, purpose, attend, isPurposeLoading: computed(() => latest.waiting) }
}

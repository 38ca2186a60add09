import { $api } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { sameValues } from '@/kit/values/ids'
import { readNumber } from '@/kit/values/numbers'
import { readListed } from '../lists/scoped-list'
import { approvedLifts, pendingLifts } from './lift-lists'
import type { LiftRow } from './lift-row'

/** The types of reference number, with the maximum number of digits. */
const LENGTHS = { LO: 3, MOD: 5, TPN: 15 }

export type ReferenceType = keyof typeof LENGTHS
export const referenceTypes = Object.keys(LENGTHS) as ReferenceType[]

export interface Reference {
  reference_type: string | null
  reference_type_value: string | null
}

/** Returns a reference number as it is saved, without leading zeros. */
export const strippedReference = (typed: string | null | undefined) => (typed ?? '').trim().replace(/^0+/, '')

/** Returns the number to propose after the given one, with at least three digits. */
export const proposedReference = (count: number) => String(count + 1).padStart(3, '0')

/** Returns what is wrong with a reference number, or an empty string. */
export function referenceFault(type: ReferenceType | null, typed: string | null | undefined): string {
  const value = strippedReference(typed)
  if (!value) return 'Required Field'
  if (/\D/.test(value)) return 'Enter digits only'
  const most = type ? LENGTHS[type] : Infinity
  return value.length > most ? `Maximum length is ${most}` : ''
}

/** Returns why the server rejects a reference, or an empty string if it is free. */
export async function referenceRefusal(reference: Reference): Promise<string> {
  const { data } = await $api.get('/lift_ref_no_check', { params: { ...reference } })
  return readNumber(data.status) === 0 ? data.message || 'This number is in use' : ''
}

/** Returns the next free TPN number, or an empty string if the next 50 are taken. */
export async function nextFreeReference(taken: string): Promise<string> {
  const first = Number(taken)
  for (let count = first; count < first + 50; count++) {
    const reference_type_value = proposedReference(count)
    if (!(await referenceRefusal({ reference_type: 'TPN', reference_type_value })))
      return reference_type_value
  }
  return ''
}

/** Returns the lifts that the user has created with this reference, to find one after a lost response. */
export async function ownLifts(reference: Reference): Promise<LiftRow[]> {
  const words = { created_by_id: [session.number('USER_ID')] }
  const unpressed = () => {}
  const lists = await Promise.all([
    readListed(pendingLifts(unpressed, unpressed), words),
    readListed(approvedLifts(unpressed), words),
  ])
  return lists.flat().filter((lift) => sameValues(lift, reference, 'reference_type', 'reference_type_value'))
}

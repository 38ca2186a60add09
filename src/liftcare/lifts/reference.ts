import { $api } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { alike } from '@/kit/values/ids'
import { readListed } from '../lists/scoped-list'
import { approvedLifts, pendingLifts } from './lift-lists'
import type { LiftRow } from './lift-row'

/** The number by which a lift is known besides its code; of each type it has so many digits at the most. */
const LENGTHS = { LO: 3, MOD: 5, TPN: 15 }

export type ReferenceType = keyof typeof LENGTHS
export const referenceTypes = Object.keys(LENGTHS) as ReferenceType[]

export interface Reference {
  reference_type: string | null
  reference_type_value: string | null
}

/** A number as it is kept: without zeros in front. */
export const strippedReference = (typed: string | null | undefined) => (typed ?? '').trim().replace(/^0+/, '')

/** The number that comes after so many of them. */
export const proposedReference = (count: number) => String(count + 1).padStart(3, '0')

/** What is wrong with a number of a type; nothing when it may be used. */
export function referenceFault(type: ReferenceType | null, typed: string | null | undefined): string {
  const value = strippedReference(typed)
  if (!value) return 'Required Field'
  if (/\D/.test(value)) return 'Enter digits only'
  const most = type ? LENGTHS[type] : Infinity
  return value.length > most ? `Maximum length is ${most}` : ''
}

/** Why the back end refuses a reference, such as that another lift has it; nothing when it is free. */
export async function referenceRefusal(reference: Reference): Promise<string> {
  const { data } = await $api.get('/lift_ref_no_check', { params: { ...reference } })
  return data.status === 0 ? data.message || 'This number is in use' : ''
}

/** The next free TPN number after one that is taken; empty when there is none within reach. */
export async function nextFreeReference(taken: string): Promise<string> {
  const first = Number(taken)
  for (let count = first; count < first + 50; count++) {
    const reference_type_value = proposedReference(count)
    if (!(await referenceRefusal({ reference_type: 'TPN', reference_type_value })))
      return reference_type_value
  }
  return ''
}

/** The lifts that the signed-in user has entered under a reference: where the answer to a creation was lost. */
export async function ownLifts(reference: Reference): Promise<LiftRow[]> {
  const words = { created_by_id: [session.number('USER_ID')] }
  const unpressed = () => {}
  const lists = await Promise.all([
    readListed(pendingLifts(unpressed, unpressed), words),
    readListed(approvedLifts(unpressed), words),
  ])
  return lists.flat().filter((lift) => alike(lift, reference, 'reference_type', 'reference_type_value'))
}

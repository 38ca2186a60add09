import { $api } from '@/frame/requests/http'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'

/** The screens that have terms and conditions. Groups of terms refer to them by id. */
export const TERMS_SCREENS = [
  { id: 1, name: 'Contract' },
  { id: 2, name: 'Quotation' },
]

/** A saved term. A new one has only its text. */
export interface Term {
  id?: number
  term: string
}

export async function readTerms(screen: string, entity: number | null): Promise<Term[]> {
  if (!TERMS_SCREENS.some(({ name }) => name === screen)) throw new Error(`No terms belong to ${screen}`)
  return listOf(await $api.get(path`terms_and_conditions/${screen}?entity=${entity}`))
}

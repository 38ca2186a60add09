import { $api } from '@/frame/requests/http'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'

/** The screens that offer terms and conditions; groups of terms name them by their number. */
export const TERMS_SCREENS = [
  { id: 1, name: 'Contract' },
  { id: 2, name: 'Quotation' },
]

/** A stored term with all its fields; a new one has its text only. */
export interface Term {
  id?: number
  term: string
}

export async function readTerms(screen: string, entity: number | null): Promise<Term[]> {
  if (!TERMS_SCREENS.some(({ name }) => name === screen)) throw new Error(`No terms belong to ${screen}`)
  return listOf(await $api.get(path`terms_and_conditions/${screen}?entity=${entity}`))
}

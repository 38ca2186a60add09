import { $api } from '@/frame/requests/http'
import { ifVisible } from '@/kit/requests/rejections'
import { sameId } from '@/kit/values/ids'
import { sameText } from '@/kit/values/same-text'

export interface TermGroup {
  name: string
  terms_and_conditions: { id: number; term: string }[]
}
export type Term = TermGroup['terms_and_conditions'][number]

const MODULES = { Contract: 1, Quotation: 2 }

/** Leaves out groups without terms. */
export const withTerms = (groups: readonly TermGroup[]) =>
  groups.filter(({ terms_and_conditions: terms }) => terms?.length > 0)

/** Loads the terms to choose from, or none if the server has none for the user, who can continue without. */
export async function readTermGroups(module: keyof typeof MODULES): Promise<TermGroup[]> {
  const address = `module_with_group_with_terms?mid=${MODULES[module]}`
  const answer = await ifVisible($api.get<{ data: { terms_group: TermGroup[] | null } | null }>(address))
  return withTerms(answer?.data.data?.terms_group ?? [])
}

export const termsIn = (groups: readonly TermGroup[]): Term[] =>
  groups.flatMap(({ terms_and_conditions: terms }) => terms)

const isIn = (terms: readonly Term[], { id }: Term) => terms.some((term) => sameId(term.id, id))

/**
 * Returns the offered terms that are worded like the chosen ones. Quotations and contracts have separate
 * lists of terms, so their ids differ.
 */
export function wordedLike(chosen: readonly TermGroup[], offered: readonly TermGroup[]): Term[] {
  const known = termsIn(chosen)
  return termsIn(offered).filter(({ term }) => known.some((one) => sameText(one.term, term)))
}

/**
 * Names the terms of a quotation that are not among the ones it has in common with its contract, because they
 * are worded differently there. Empty if none are in common: some organisations keep separate lists.
 */
export function droppedTerms(quoted: readonly TermGroup[], common: readonly Term[]): string {
  const dropped = termsIn(quoted).filter(({ term }) => !common.some((one) => sameText(one.term, term)))
  return common.length && dropped.length
    ? `In the quotation, but not ticked here: ${dropped.map(({ term }) => `"${term}"`).join(', ')}`
    : ''
}

/** Returns the offered groups, followed by the record's own terms that are no longer offered. */
export function groupsWith(offered: readonly TermGroup[], chosen: readonly TermGroup[]): TermGroup[] {
  const known = termsIn(offered)
  const former = chosen.map(({ name, terms_and_conditions: terms }) => ({
    name,
    terms_and_conditions: terms.filter((term) => !isIn(known, term)),
  }))
  return [...offered, ...former.filter(({ terms_and_conditions: terms }) => terms.length)]
}

/** Returns the fields of a record that note which terms were added or removed since `first`. */
export function termChanges(chosen: readonly Term[], first: readonly Term[]) {
  if (!chosen.length) return { changed: false }
  const idsOf = (terms: readonly Term[], others: readonly Term[]) =>
    terms
      .filter((term) => !isIn(others, term))
      .map(({ id }) => id)
      .join()
  const [added_term, removed_term] = [idsOf(chosen, first), idsOf(first, chosen)]
  return { changed: Boolean(added_term || removed_term), added_term, removed_term }
}

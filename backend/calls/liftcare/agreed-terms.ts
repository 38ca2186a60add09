/*
 * Reads, saves and groups the terms of quotations and contracts by version. The terms in force are
 * read through TERMS, while those of earlier versions are copies in former_terms, written by
 * keepFormerTerms just before a change. termsIn picks between the two and hands the result to
 * grouped. Whoever changes terms must therefore save the former ones first, as chooseTerms does.
 */
import type { Calls } from '../../engine/call'
import type { Records } from '../../engine/records'
import { checkRight, visibleRow } from '../../engine/scope'
import type { Row, Rows } from '../../engine/table'
import { isRecord, toId, toIds } from '../../engine/values'
import { findTable } from '../../tables'

/** Modules with terms and conditions, whose numbers start at 1. */
const MODULES = ['Contract', 'Quotation']

/**
 * The id is that of the term itself, also for a quotation, whose own rows have other ids; the
 * groups are matched by it.
 */
type Term = { id: number; term: unknown }

interface TermGroup {
  name: string
  terms_and_conditions: Term[]
}

/** Groups terms under their headings. Terms without a group come last. */
function grouped(records: Rows, module: number, terms: Term[]): TermGroup[] {
  const groups = records
    .where('terms_group', { fms_module_list_id: module, active: true })
    .map((group) => ({ name: String(group.name), ids: new Set(toIds(group.terms_and_conditions)) }))
  // A term can stand under several headings. With groups A of 1 and 2 and B of 2, the terms 1, 2
  // and 3 give A with 1 and 2, B with 2, and Others with 3. Headings left without terms are
  // dropped.
  const rest = terms.filter(({ id }) => !groups.some(({ ids }) => ids.has(id)))
  return [
    ...groups.map(({ name, ids }) => ({ name, terms_and_conditions: terms.filter(({ id }) => ids.has(id)) })),
    { name: 'Others', terms_and_conditions: rest },
  ].filter(({ terms_and_conditions }) => terms_and_conditions.length > 0)
}

const TERMS = {
  /** Terms as they were worded when they were chosen. */
  Quotation: (records: Rows, { id }: Row): Term[] =>
    records.holding('quotation_terms', 'qid', id).map(({ term_id, term }) => ({ id: Number(term_id), term })),
  /** Terms as they are worded now. */
  Contract: (records: Rows, { terms_and_condition_ids }: Row): Term[] =>
    toIds(terms_and_condition_ids).flatMap((id) => {
      // A term that has since been removed is left out.
      const term = records.get('terms_and_conditions', id)
      return term ? { id, term: term.term } : []
    }),
}

const formerTerms = (records: Rows, transaction_type: keyof typeof TERMS, { id }: Row) =>
  records.where('former_terms', { transaction_type, transaction_type_id: id })

/** Returns the terms of a quotation or contract in a version. */
export function termsIn(records: Rows, type: keyof typeof TERMS, row: Row, version: number): TermGroup[] {
  // Copies exist only for versions after which the terms changed, so the nearest one at or after
  // the asked version applies. With copies of 1 and 3, version 2 reads copy 3, and version 4 finds
  // none and reads the terms in force.
  const [former] = formerTerms(records, type, row)
    .filter((kept) => Number(kept.version) >= version)
    .sort((a, b) => Number(a.version) - Number(b.version))
  const terms = former ? (former.terms as Term[]) : TERMS[type](records, row)
  return grouped(records, MODULES.indexOf(type) + 1, terms)
}

/** Saves the terms of the previous version before new ones are chosen for the current version. */
export function keepFormerTerms(records: Records, type: keyof typeof TERMS, row: Row) {
  const version = (toId(row.version) ?? 1) - 1
  // In version 1 there is nothing earlier to save. In version 3 the first change saves the terms
  // as those of 2, and later changes find that copy and leave it alone.
  if (version < 1 || formerTerms(records, type, row).some((kept) => kept.version === version)) return
  const terms = TERMS[type](records, row)
  records.insert('former_terms', { transaction_type: type, transaction_type_id: row.id, version, terms })
}

/** Sets the terms of a quotation. Terms that it already has keep their wording. */
export function chooseTerms(records: Records, quotation: Row, ids: readonly number[]) {
  // This must come first, because the rows below are changed in place.
  keepFormerTerms(records, 'Quotation', quotation)
  const qid = quotation.id
  const left = new Map(
    records.holding('quotation_terms', 'qid', qid).map((row) => [Number(row.term_id), row]),
  )
  for (const term_id of new Set(ids)) {
    const term = records.get('terms_and_conditions', term_id)?.term
    // What is still in the map after the loop was not chosen again. With terms 1 and 2 stored and
    // 2 and 3 chosen, 2 stays untouched, 3 is added with its present wording, and 1 is removed.
    if (!left.delete(term_id)) records.insert('quotation_terms', { qid, term_id, term })
  }
  for (const { id } of left.values()) records.remove('quotation_terms', id)
  return records.update('quotation_details', qid, { terms_and_condition_ids: [...new Set(ids)] })
}

export const agreedTermCalls: Calls = {
  'GET module_with_group_with_terms': ({ records, query }) => {
    const module = Number(query.one('mid'))
    const terms = records
      .where('terms_and_conditions', { module: MODULES[module - 1], active: true })
      .map(({ id, term }) => ({ id, term }))
    return { data: { terms_group: grouped(records, module, terms) } }
  },
  'POST quotaion_terms_insert': (call) => {
    const { terms, qid } = call.body
    const quotations = findTable('quotation_details')
    const quotation = visibleRow(call, quotations, qid)
    // The new row does not exist yet, so a draft with id 0 that names the quotation is checked
    // instead.
    checkRight(call, findTable('quotation_terms'), 'add_screen', { id: 0, qid: quotation.id })
    // Anything but a list counts as no terms, and then the quotation loses those it had.
    chooseTerms(call.records, quotation, toIds(Array.isArray(terms) ? terms.filter(isRecord) : []))
    return { status: 1 }
  },
}

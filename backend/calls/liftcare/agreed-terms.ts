import type { Calls } from '../../engine/call'
import type { Records } from '../../engine/records'
import { checkRight, visibleRow } from '../../engine/scope'
import type { Row, Rows } from '../../engine/table'
import { isRecord, toIds } from '../../engine/values'
import { findTable } from '../../tables'

/** The modules that have terms, in the order of their numbers. */
const MODULES = ['Contract', 'Quotation']

interface TermGroup {
  name: string
  terms_and_conditions: { id: number; term: unknown }[]
}

/** Terms under their headings; those that nobody has grouped stand at the end. */
function grouped(records: Rows, module: number, terms: { id: number; term: unknown }[]): TermGroup[] {
  const groups = records
    .where('terms_group', { fms_module_list_id: module, active: true })
    .map((group) => ({ name: String(group.name), ids: new Set(toIds(group.terms_and_conditions)) }))
  const rest = terms.filter(({ id }) => !groups.some(({ ids }) => ids.has(id)))
  return [
    ...groups.map(({ name, ids }) => ({ name, terms_and_conditions: terms.filter(({ id }) => ids.has(id)) })),
    { name: 'Others', terms_and_conditions: rest },
  ].filter(({ terms_and_conditions }) => terms_and_conditions.length > 0)
}

/** What a quotation promises, as it was worded when it was written. */
export const termsOfQuotation = (records: Rows, { id }: Row): TermGroup[] =>
  grouped(
    records,
    MODULES.indexOf('Quotation') + 1,
    records.holding('quotation_terms', 'qid', id).map(({ term_id, term }) => ({ id: Number(term_id), term })),
  )

/** The terms of a contract are those of its organisation. */
export const termsOfContract = (records: Rows, { terms_and_condition_ids }: Row): TermGroup[] =>
  grouped(
    records,
    MODULES.indexOf('Contract') + 1,
    toIds(terms_and_condition_ids).flatMap((id) => {
      const term = records.get('terms_and_conditions', id)
      return term ? { id, term: term.term } : []
    }),
  )

/** Makes these the terms of a quotation. Those that it has already keep their words. */
export function chooseTerms(records: Records, { id: qid }: Row, ids: readonly number[]) {
  const left = new Map(
    records.holding('quotation_terms', 'qid', qid).map((row) => [Number(row.term_id), row]),
  )
  for (const term_id of new Set(ids)) {
    const term = records.get('terms_and_conditions', term_id)?.term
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
    checkRight(call, findTable('quotation_terms'), 'add_screen', { id: 0, qid: quotation.id })
    chooseTerms(call.records, quotation, toIds(Array.isArray(terms) ? terms.filter(isRecord) : []))
    return { status: 1 }
  },
}

/*
 * Defines the masters for policy types and terms groups. A group belongs to one module and holds
 * terms of that module; the form handles the terms as ids, while the stored record holds their id
 * and text, so the edit form converts in both directions. Where the server has no list of groups,
 * readOffered collects them from the modules instead, and the rows without an id are protected.
 */
import { $api } from '@/frame/requests/http'
import { alphaNuemericSpace } from '@/kit/fields/key-filters'
import { activeInstead, NotListedError } from '@/kit/lists/not-listed'
import { isBlank, sameId, type Id } from '@/kit/values/ids'
import { path } from '@/kit/requests/path'
import { ifFound } from '@/kit/requests/rejections'
import { column, form, pick, picks, text, type StoredRecord } from '@/frame/masters/definition'
import type { Given } from '@/frame/masters/given'
import { liftMaster } from '@/frame/masters/groups/lift-master'
import { TERMS_SCREENS, type Term } from './terms'
import { termScreens } from '../screens'

// The masters for policy types and groups of terms.

const policyTypeFields = [
  text('ptype', 'Policy Type', { hint: '* required', required: 'Policy Type is required' }),
  text('alias', 'Alias'),
]

const policyType = liftMaster({
  title: 'Policy Type',
  one: 'policy type',
  table: 'policy_type_mstr',
  ...termScreens.policyType,
  columns: [column('Policy Type', 'ptype'), column('Alias', 'alias')],
  add: form({
    heading: 'Add Policy Type',
    fields: policyTypeFields,
    // `values` is spread after `active`, so a form field of that name would win over the fixed
    // true.
    record: (values, { entity }) => ({ active: true, ...values, entity }),
  }),
  edit: form({
    heading: 'Edit Policy Type',
    fields: policyTypeFields,
    record: (values) => ({ active: true, ...values }),
  }),
})

/**
 * Number() lets an id match whether it arrives as 2 or '2'. An unknown or null module gives an
 * empty name. The same function formats the Module column and builds the address of the terms.
 */
const screenName = (module: unknown) => TERMS_SCREENS.find(({ id }) => id === Number(module))?.name ?? ''

const termsGroupFields = [
  pick('fms_module_list_id', 'Select Module', {
    hint: '* required',
    required: 'Module is required',
    from: TERMS_SCREENS,
  }),
  text('name', 'Terms Group', {
    hint: '* required',
    required: 'Terms Group is required',
    keys: alphaNuemericSpace,
    trimmed: true,
  }),
  picks('term_ids', 'Terms', {
    wide: true,
    // Without a module there is no address to load terms from. Module 2 loads
    // terms_and_conditions/Quotation for the current entity.
    from: ({ entity }, { fms_module_list_id }) =>
      fms_module_list_id ? path`terms_and_conditions/${screenName(fms_module_list_id)}?entity=${entity}` : '',
    shows: 'term',
  }),
]

/**
 * A null or missing list counts as no terms, so callers can spread and map the result.
 */
const termsOf = (record: Record<string, unknown>) => (record.terms_and_conditions as Term[] | null) ?? []

/**
 * The values of the form, where terms are ids. termsGroupRecord replaces term_ids with
 * terms_and_conditions before saving.
 */
interface TermsGroupValues {
  fms_module_list_id: Id | null
  name: string
  term_ids: Id[]
}

function termsGroupRecord({ term_ids, ...group }: TermsGroupValues, { entries, loaded }: Given) {
  // The stored terms come first and the form's entries after them, because findLast below takes
  // the later match. If term 5 is in both, the text from the entries is saved.
  const known = [...termsOf(loaded), ...((entries.term_ids ?? []) as unknown as Term[])]
  // Keeps the order in which the terms were chosen. An id found in neither source would give
  // undefined and make the next line throw.
  const chosen = term_ids.map((id) => known.findLast((term) => sameId(term.id, id))!)
  return { ...group, terms_and_conditions: chosen.map(({ id, term }) => ({ id, term })) }
}

/**
 * Loads the groups that new quotations and contracts offer, if the server has no list of groups. They have no
 * ids, so they cannot be changed.
 */
async function readOffered(): Promise<StoredRecord[]> {
  // One request for each module, run together; the results stay in the order of TERMS_SCREENS.
  const groups = await Promise.all(
    TERMS_SCREENS.map(async ({ id }) => {
      const address = path`module_with_group_with_terms?mid=${id}`
      const answer = await ifFound($api.get<{ data: { terms_group: object[] | null } | null }>(address))
      // A missing answer or a null list counts as no groups. The module id is added after the
      // spread, so it wins over a field of that name and fills the Module column.
      return (answer?.data.data?.terms_group ?? []).map((group) => ({ ...group, fms_module_list_id: id }))
    }),
  )
  // Groups from one module are enough; the error is thrown when neither module has any.
  if (!groups.flat().length) throw new NotListedError()
  return groups.flat() as object[] as StoredRecord[]
}

/** Quotations and contracts offer their terms in these groups. */
const termsGroup = liftMaster({
  title: 'Terms Group',
  one: 'terms group',
  table: 'terms_group',
  ...termScreens.termsGroup,
  instead: activeInstead(readOffered),
  isProtected: ({ id }) => isBlank(id),
  columns: [{ ...column('Module', 'fms_module_list_id'), format: screenName }, column('Terms Group', 'name')],
  naming: 'name',
  add: form({
    heading: 'Add Terms Group',
    fields: termsGroupFields,
    buttons: ['Add', ' Cancel '],
    record: (values, given) => ({ ...termsGroupRecord(values, given), entity: given.entity }),
  }),
  edit: form({
    heading: 'Edit Terms Group',
    fields: termsGroupFields,
    buttons: ['Update', ' Cancel '],
    // Turns the stored terms into the ids that the `picks` field works with.
    values: (stored) => ({ term_ids: termsOf(stored).map(({ id }) => id!) }),
    record: termsGroupRecord,
  }),
})

export const termMasters = { policyType, termsGroup }

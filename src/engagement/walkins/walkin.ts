import { fingerprint } from '@/kit/forms/unsaved'
import { sameId, type Id } from '@/kit/values/ids'
import { chosenText, OTHERS, toChoice, type WordOrText } from './others'

/** A visitor or a group of visitors, as shown in the list. */
export interface Walkin {
  id: Id
  name: string
  email: string | null
  mobile_no: string | null
  in_date: string
  in_time: string | null
  customer_type: string | null
  existing: boolean | number
  division_name: string | null
  walk_heads: number | string | null
  converter: boolean | number | null
  counter: number
  converted_counter: number
}

export interface AddedWalkin {
  /** Missing if the server does not return the id of the new walk-in. */
  id?: Id
  in_date: string | null
}

/**
 * Returns the fields that have changed in the list since the walk-in was shown, or undefined if it is gone.
 */
export function changesOf(walkin: Walkin, listed: readonly Walkin[]) {
  const now = listed.find(({ id }) => sameId(id, walkin.id))
  const isChanged = ([field, value]: [string, unknown]) =>
    fingerprint(value) !== fingerprint(Reflect.get(walkin, field))
  return now && (Object.fromEntries(Object.entries(now).filter(isChanged)) as Partial<Walkin>)
}

export const CUSTOMER_TYPES = ['Purchase', 'Order', 'Chit', 'Repair', OTHERS]
export const WAYS_HERE = ['Advertisement', 'Friends or family', 'Social media', 'Passing by', OTHERS]

/** The values that the session holds for a user without a branch. */
const NO_BRANCH = ['', 'null', '0']
export const hasBranch = (branch: string) => !NO_BRANCH.includes(branch)

const PLAIN = [
  'name',
  'email',
  'mobile_no',
  'occasions_id',
  'campaigns_id',
  'in_date',
  'in_time',
  'out_date',
  'out_time',
  'walk_heads',
  'subdivision_id',
  'division_id',
] as const

type PlainFields = Record<Exclude<(typeof PLAIN)[number], 'walk_heads' | 'division_id'>, string | null> &
  Pick<Walkin, 'walk_heads'> & { division_id: Id | null }

export type StoredWalkin = PlainFields & {
  id: Id
  existing: boolean | number
  about: string | null
  customer_type: string | null
  created_by?: Id | null
}

export interface WalkinForm extends PlainFields {
  existing: boolean
  about: WordOrText
  customer_type: WordOrText
}

const plainFields = (stored: Partial<PlainFields>) =>
  Object.fromEntries(PLAIN.map((field) => [field, stored[field] ?? null])) as PlainFields

export const newWalkin = (today: string): WalkinForm => ({
  ...plainFields({}),
  existing: true,
  in_date: today,
  about: toChoice(null, WAYS_HERE),
  customer_type: toChoice(null, CUSTOMER_TYPES),
})

export const toWalkinForm = (stored: Partial<StoredWalkin>): WalkinForm => ({
  ...plainFields(stored),
  existing: Boolean(Number(stored.existing)),
  // Shows the saved value as it is, even if it is not one of the options.
  about: { word: stored.about ?? null, text: '' },
  customer_type: toChoice(stored.customer_type, CUSTOMER_TYPES),
})

/** Returns the fields to save for new and changed walk-ins. `now` is the default arrival time. */
export const walkinBody = (
  form: WalkinForm,
  now: string,
  { user, entity }: { user: string; entity: string },
) => ({
  existing: form.existing,
  name: form.name,
  email: form.email,
  mobile_no: form.mobile_no,
  occasions_id: form.occasions_id,
  campaigns_id: form.campaigns_id,
  about: chosenText(form.about),
  in_date: form.in_date,
  in_time: form.in_time || now,
  out_date: form.out_date,
  out_time: form.out_time,
  walk_heads: form.walk_heads,
  customer_type: chosenText(form.customer_type),
  subdivision_id: form.subdivision_id,
  division_id: form.division_id,
  created_by: user,
  entity,
})

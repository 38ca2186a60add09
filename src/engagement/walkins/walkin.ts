import type { Id } from '@/kit/values/ids'
import { chosenText, OTHERS, toChoice, type WordOrText } from './others'

/** A visitor, or several together, as the list shows them. */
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
  id: Id
  in_date: string | null
}

export const CUSTOMER_TYPES = ['Purchase', 'Order', 'Chit', 'Repair', OTHERS]
export const WAYS_HERE = ['Advertisement', 'Friends or family', 'Social media', 'Passing by', OTHERS]

/** How the session holds the branch of a user who has none. */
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

type PlainFields = Record<(typeof PLAIN)[number], string | null>

export type StoredWalkin = PlainFields & {
  existing: boolean | number
  about: string | null
  customer_type: string | null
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

export const toWalkinForm = (stored: StoredWalkin): WalkinForm => ({
  ...plainFields(stored),
  existing: Boolean(Number(stored.existing)),
  // What was typed here shows as it is.
  about: { word: stored.about, text: '' },
  customer_type: toChoice(stored.customer_type, CUSTOMER_TYPES),
})

/** The fields in which adding and changing a walk-in agree; `now` is when somebody came of whom no time was noted. */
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

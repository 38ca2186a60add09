import { $api } from '@/frame/requests/http'
import { restoreBlanks } from '@/kit/forms/restore-blanks'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { changeShared, sharedEntries } from '@/kit/requests/shared-record'
import { readTimeStamp, STORED_DATE, STORED_MOMENT } from '@/kit/values/dates'
import { sameValues, sameId, type Id } from '@/kit/values/ids'

/** A contact person for a building. */
export interface Contact {
  id: Id
  building_id?: Id
  building?: { id: Id; building_code: string | null; buildingname: string } | null
  name: string
  designation: Id | null
  contact: string | null
  email: string | null
  periodfrom: string | null
  periodto: string | null
  primary_contact: boolean | null
  billing_contact?: boolean | null
}

export type ContactFlag = 'billing_contact' | 'primary_contact'

/** Contact dates are entered as days and saved as midnight. An invalid date becomes null. */
export const dayOf = (stored: string | null | undefined) => readTimeStamp(stored)?.format(STORED_DATE) ?? null
export const momentOf = (day: string | null) =>
  readTimeStamp(day)?.startOf('day').format(STORED_MOMENT) ?? null

export const buildingOf = ({ building, building_id }: Contact) => building?.id ?? building_id

export const formOf = (stored?: Contact) => ({
  selected_buildings: stored ? [buildingOf(stored)!] : ([] as Id[]),
  name: stored?.name ?? '',
  designation: stored?.designation ?? null,
  contact: stored?.contact ?? '',
  email: stored?.email ?? '',
  periodfrom: dayOf(stored?.periodfrom),
  periodto: dayOf(stored?.periodto),
  primary_contact: Boolean(stored?.primary_contact),
  billing_contact: Boolean(stored?.billing_contact),
})

export type ContactForm = ReturnType<typeof formOf>

interface ContactList {
  /** Loads all contacts of the list again. */
  read(): Promise<Contact[]>
  /** Returns the contacts that the list shows. */
  shown(): readonly Contact[]
  /** The flags that are entered and saved. */
  flags: readonly ContactFlag[]
}

/**
 * Returns a function that saves a contact with its current entries, and returns all contacts to show. A
 * contact has a row for each of its buildings.
 */
export function contactWriter(
  { read, shown, flags }: ContactList,
  stored: Contact | null,
): (form: ContactForm) => Promise<Contact[]> {
  const bodyOf = ({ primary_contact, billing_contact, ...form }: ContactForm, id: Id | null) => {
    const held = { primary_contact, billing_contact }
    return {
      customercontact: {
        id,
        ...form,
        periodfrom: momentOf(form.periodfrom),
        periodto: momentOf(form.periodto),
        ...Object.fromEntries(flags.map((flag) => [flag, held[flag]])),
      },
    }
  }
  const put = async (id: Id, form: ContactForm) =>
    listOf<Contact>(await $api.put(path`customercontact/${id}`, bodyOf(form, id)))

  if (stored) {
    const merge = sharedEntries(formOf(stored), { name: 'the name', contact: 'the number' }, 'other details')
    return (form) =>
      changeShared({
        held: stored,
        look: async () => (await read()).find(({ id }) => sameId(id, stored.id)),
        write: (now) => put(stored.id, restoreBlanks(merge(form, formOf(now)), formOf(now), now)),
      })
  }

  const post = async (form: ContactForm) =>
    listOf<Contact>(await $api.post('customercontact', bodyOf(form, null)))
  const isFormer = ({ id }: Contact) => shown().some((one) => sameId(one.id, id))

  let all: Contact[] = []
  /** The rows that an earlier attempt saved without a response. */
  let earlier: Contact[] = []
  const create = createOnce({
    known: shown,
    async find(sent: ContactForm) {
      all = await read()
      earlier = all.filter((one) => !isFormer(one) && sameValues(one, sent, 'name', 'contact'))
      return earlier
    },
    async create(form) {
      all = await post(form)
    },
    async change(_, form) {
      for (const one of earlier) all = await put(one.id, { ...form, selected_buildings: [buildingOf(one)!] })
      // Add the buildings that were chosen since that attempt.
      const own = all.filter((one) => !isFormer(one) && sameValues(one, form, 'name', 'contact'))
      const selected_buildings = form.selected_buildings.filter(
        (id) => !own.some((one) => sameId(buildingOf(one), id)),
      )
      if (selected_buildings.length) all = await post({ ...form, selected_buildings })
    },
  })
  return async (form) => {
    await create(form)
    return all
  }
}

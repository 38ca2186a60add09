import { pageClient } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { FinalError } from '@/kit/requests/save-failure'
import { changeShared, sharedEntries } from '@/kit/requests/shared-record'
import { alike, sameId, type Id } from '@/kit/values/ids'
import { sameText } from '@/kit/values/same-text'

/** The service of the platform, from whatever page. */
export const partnerClient = pageClient('/partner')

/** What can be changed of a partner. */
export interface PartnerFields {
  name: string | null
  email: string | null
  country: string | null
  currency: string | null
  timezone: string | null
  contact: string | null
}

/** The rest is said once, when it is added. */
export interface PartnerForm extends PartnerFields {
  industry: Id[]
  company_name: string | null
}

type Partner = PartnerForm & { id: Id }

export const newPartner = (): PartnerForm => ({
  name: '',
  email: '',
  country: null,
  currency: '',
  timezone: '',
  contact: '',
  industry: [],
  company_name: '',
})

const readPartners = async () => listOf<Partner>(await partnerClient.get('partners?active=true'))

export async function readPartner(id: Id): Promise<Partner> {
  const partner = (await readPartners()).find((one) => sameId(one.id, id))
  if (!partner) throw new FinalError('This partner has been inactivated in the meantime.')
  return partner
}

const fieldsOf = ({ name, email, country, currency, timezone, contact }: PartnerFields): PartnerFields => ({
  name,
  email,
  country: country || null,
  currency,
  timezone,
  contact,
})

/** Stores a partner, at every save what is entered then. */
export function partnerWriter(opened?: Partner) {
  const sender = () => ({ created_by: session.text('USER_ID') })
  const merge = opened && sharedEntries(fieldsOf(opened), { name: 'the name', email: 'the email address' })

  const put = (id: Id, form: PartnerFields) =>
    changeShared<PartnerFields, unknown>({
      held: opened ?? form,
      look: () => readPartner(id),
      write: (now) => {
        const fields = fieldsOf(form)
        const partner = { ...(merge?.(fields, fieldsOf(now)) ?? fields), ...sender() }
        return partnerClient.put(path`partners/${id}`, { partner })
      },
    })

  const create = createOnce({
    // Nobody else has the address.
    known: () => [],
    find: async (sent: PartnerForm) =>
      (await readPartners()).filter((partner) => alike(partner, sent, 'name', 'email', 'company_name')),
    create: async ({ industry, company_name, ...form }) => {
      const partner = { ...fieldsOf(form), ...sender(), industry, company_name }
      await partnerClient.post('partners', { partner })
    },
    change: ({ id }, sent) => put(id, sent),
  })

  return {
    store: (form: PartnerForm): Promise<unknown> => (opened ? put(opened.id, form) : create(form)),
    /** Whether a common user or another partner has this address. */
    async isTaken(email: string) {
      const own = opened ?? (await create.stored())
      const users = await partnerClient.get(path`validate_common_users/${email}`)
      return (
        listOf(users).length > 0 ||
        (await readPartners()).some((one) => sameText(one.email, email) && !sameId(one.id, own?.id))
      )
    },
  }
}

/** Only who has been refused so far, or not judged, can be approved; an answer may say so as a number. */
export const waitsForApproval = ({ approval }: { id: Id; approval?: unknown }) =>
  approval === false || approval === 0

/** The partner learns of it by mail. */
export const approvePartner = (id: Id) =>
  partnerClient.put(path`partners/${id}?mail_flag=true`, { partner: { approval: true } })

import { pageClient } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { createOnce } from '@/kit/requests/create-once'
import { listOf, noneIfMissing, rowsOrNone } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { FinalError } from '@/kit/requests/save-failure'
import { changeShared, sharedEntries } from '@/kit/requests/shared-record'
import { sameValues, sameId, type Id } from '@/kit/values/ids'
import { sameText } from '@/kit/values/same-text'
import { isOff } from '@/kit/values/switches'

/** Sends requests to the platform's service, whatever page is open. */
export const partnerClient = pageClient('/partner')

export const TAKEN_EMAIL = 'E-Mail ID exists!'

/** The fields of a partner that can be changed. */
export interface PartnerFields {
  name: string | null
  email: string | null
  country: string | null
  currency: string | null
  timezone: string | null
  contact: string | null
}

/** The fields of a new partner. Its industries and company name cannot be changed later. */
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

/** Whether an active partner has this email address. The partner with the id `own` does not count. */
export const isPartnerEmail = async (email: string, own?: Id) =>
  (await noneIfMissing(readPartners())).some((one) => sameText(one.email, email) && !sameId(one.id, own))

/** Returns functions that save a partner and check the email address. Retries do not add a second partner. */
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
    // Email addresses are unique, so no older partner can be mistaken for the new one.
    known: () => [],
    find: async (sent: PartnerForm) =>
      (await readPartners()).filter((partner) => sameValues(partner, sent, 'name', 'email', 'company_name')),
    create: async ({ industry, company_name, ...form }) => {
      const partner = { ...fieldsOf(form), ...sender(), industry, company_name }
      await partnerClient.post('partners', { partner })
    },
    change: ({ id }, sent) => put(id, sent),
  })

  return {
    store: (form: PartnerForm): Promise<unknown> => (opened ? put(opened.id, form) : create(form)),
    /** Whether a common user or another partner has this email address. */
    async isTaken(email: string) {
      const own = opened ?? (await create.stored())
      const users = await rowsOrNone(partnerClient.get(path`validate_common_users/${email}`))
      return users.length > 0 || isPartnerEmail(email, own?.id)
    },
  }
}

/** Whether a partner still has to be approved. */
export const waitsForApproval = ({ approval }: { id: Id; approval?: unknown }) => isOff(approval)

/** Approves a partner, who is notified by email. */
export const approvePartner = (id: Id) =>
  partnerClient.put(path`partners/${id}?mail_flag=true`, { partner: { approval: true } })

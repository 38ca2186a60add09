import { pageClient } from '@/frame/requests/http'
import { createOnce } from '@/kit/requests/create-once'
import { wasRefused } from '@/kit/requests/refusals'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { changeShared, sharedEntries } from '@/kit/requests/shared-record'
import { alike, sameId, type Id } from '@/kit/values/ids'
import { isOff } from '@/kit/values/switches'
import {
  detailsOf,
  valuesOfFirst,
  type Company,
  type Tenant,
  type TenantBody,
  type TenantDetails,
} from './tenant'

/** The service of the platform, from whatever page. */
export const tenantClient = pageClient('/client')

export interface WholeTenant {
  id: Id
  tenant: Tenant
  companies: Company[]
}

const readCompanies = async (client_id: Id) =>
  listOf<Company>(await tenantClient.get('entities_getclients', { params: { client_id } }))

export async function readTenant(id: Id): Promise<WholeTenant> {
  const [tenant, companies] = await Promise.all([tenantClient.get(path`clients/${id}`), readCompanies(id)])
  return { id, tenant: tenant.data.data, companies }
}

/** Whether an active tenant has this prefix. */
export const isTakenDomain = async (domain: string) =>
  listOf(await tenantClient.get(path`clients_domain_exist/${domain}/domain?active=true`)).length > 0

/** What the user is told of when somebody else has changed it as well. */
const NAMED = {
  name: 'the name',
  email: 'the email address',
  sub_domain: 'the sub-domain',
  industry: 'the industries',
}

/** Stores a tenant with its companies, at every save what is entered then. */
export function tenantWriter(opened?: WholeTenant) {
  const merge = opened && sharedEntries<TenantDetails>(detailsOf(opened.tenant), NAMED)
  const before = opened?.companies ?? []
  const mergeCompany = new Map(
    before.map((company) => [String(company.id), sharedEntries(company, {}, 'one of the companies')]),
  )
  /** An answer was lost: new companies are perhaps stored. Those that were there before are not among them. */
  let mayBeSaved = false
  let known = before

  const put = (id: Id, sent: TenantBody) =>
    changeShared<Pick<WholeTenant, 'companies'> & { tenant: TenantDetails & { active?: boolean } }, void>({
      held: opened ?? { tenant: sent, companies: [] },
      look: () => readTenant(id),
      obstacle: ({ tenant }) => isOff(tenant.active) && 'This client has been inactivated in the meantime.',
      async write({ tenant, companies: seen }) {
        // Nothing but the list of all companies tells which new ones are there.
        const companies = mayBeSaved ? await readCompanies(id) : (known = seen)
        const entities = present(sent.entities, companies)
        const client = {
          ...sent,
          ...merge?.(detailsOf(sent), detailsOf(tenant)),
          ...valuesOfFirst(entities),
          // A form shows no more companies than this: those of colleagues count as well.
          noof_companies: companies.length + entities.filter(({ id }) => !id).length,
          entities,
        }
        try {
          await tenantClient.put(path`clients/${id}`, { client })
        } catch (error) {
          mayBeSaved ||= !wasRefused(error)
          throw error
        }
      },
    })

  /** What its user has left alone stays as others have made it; new companies of an earlier try are not added again. */
  function present(sent: readonly Company[], now: readonly Company[]): Company[] {
    const added = mayBeSaved ? now.filter(({ id }) => !known.some((one) => sameId(one.id, id))) : []
    return sent.map((company) => {
      if (!company.id) return { ...company, id: added.shift()?.id ?? 0 }
      const stored = now.find(({ id }) => sameId(id, company.id))
      return (stored && mergeCompany.get(String(company.id))?.(company, stored)) ?? company
    })
  }

  const create = createOnce({
    find: async (sent: TenantBody) =>
      listOf<TenantDetails & { id: Id }>(await tenantClient.get('clients?active=true')).filter((tenant) =>
        alike(tenant, sent, 'sub_domain', 'email', 'person_name'),
      ),
    known: () => [],
    create: async (client) => void (await tenantClient.post('clients', { client })),
    change({ id }, sent) {
      mayBeSaved = true
      return put(id, sent)
    },
  })

  return {
    store: (sent: TenantBody): Promise<unknown> => (opened ? put(opened.id, sent) : create(sent)),
    /** Whether the tenant of this prefix is the one that was sent before. */
    isTried: (domain: string) => create.tried()?.sub_domain === domain,
  }
}

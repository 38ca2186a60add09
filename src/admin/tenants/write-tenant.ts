import { pageClient } from '@/frame/requests/http'
import { createOnce } from '@/kit/requests/create-once'
import { wasRejected } from '@/kit/requests/rejections'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { changeShared, sharedEntries } from '@/kit/requests/shared-record'
import { sameValues, sameId, type Id } from '@/kit/values/ids'
import { isOff } from '@/kit/values/switches'
import {
  detailsOf,
  valuesOfFirst,
  type Company,
  type Tenant,
  type TenantBody,
  type TenantDetails,
} from './tenant'

/** Sends requests to the platform's service, whatever page is open. */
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

/** Whether an active tenant has this sub-domain. */
export const isTakenDomain = async (domain: string) =>
  listOf(await tenantClient.get(path`clients_domain_exist/${domain}/domain?active=true`)).length > 0

/** What these fields are called in the message that someone else has changed them too. */
const NAMED = {
  name: 'the name',
  email: 'the email address',
  sub_domain: 'the sub-domain',
  industry: 'the industries',
}

/** Returns functions for saving a tenant with its companies. Retries do not add a second tenant. */
export function tenantWriter(opened?: WholeTenant) {
  const merge = opened && sharedEntries<TenantDetails>(detailsOf(opened.tenant), NAMED)
  const before = opened?.companies ?? []
  const mergeCompany = new Map(
    before.map((company) => [String(company.id), sharedEntries(company, {}, 'one of the companies')]),
  )
  /**
   * Whether a response was lost, so that new companies may have been saved. Those in `known` existed before.
   */
  let mayBeSaved = false
  let known = before

  const put = (id: Id, sent: TenantBody) =>
    changeShared<Pick<WholeTenant, 'companies'> & { tenant: TenantDetails & { active?: boolean } }, void>({
      held: opened ?? { tenant: sent, companies: [] },
      look: () => readTenant(id),
      obstacle: ({ tenant }) => isOff(tenant.active) && 'This client has been inactivated in the meantime.',
      async write({ tenant, companies: seen }) {
        // `seen` is out of date if the reload has failed. New companies could then be added twice.
        const companies = mayBeSaved ? await readCompanies(id) : (known = seen)
        const entities = present(sent.entities, companies)
        const details = merge?.(detailsOf(sent), detailsOf(tenant)) ?? sent
        const client = {
          ...sent,
          ...details,
          // If the server has not sent the products, an empty list would remove them.
          product_ids: tenant.product_ids || details.product_ids.length ? details.product_ids : undefined,
          ...valuesOfFirst(entities),
          // Includes the companies that colleagues have added, because the form shows only this many.
          noof_companies: companies.length + entities.filter(({ id }) => !id).length,
          entities,
        }
        try {
          await tenantClient.put(path`clients/${id}`, { client })
        } catch (error) {
          mayBeSaved ||= !wasRejected(error)
          throw error
        }
      },
    })

  /**
   * Returns the companies to save. Fields that the user has not edited keep their latest saved value. New
   * companies that an earlier attempt may have saved are not added again.
   */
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
        sameValues(tenant, sent, 'sub_domain', 'email', 'person_name'),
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
    /** Whether an earlier attempt sent a new tenant with this sub-domain. */
    isTried: (domain: string) => create.tried()?.sub_domain === domain,
  }
}

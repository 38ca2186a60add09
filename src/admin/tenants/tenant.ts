import type { Id } from '@/kit/values/ids'
import { readYear } from './financial-year'

/** A company as saved on the server. A new one has the id 0. */
export interface Company {
  id: Id
  name: string | null
  email: string | null
  /** The country's two-letter code. */
  country: string | null
  /** Such as "01-04/31-03". */
  financial_year: string | null
  currency: string | null
  timezone: string | null
  active: boolean
}

/** The details of a tenant, without its companies. */
export interface TenantDetails {
  name: string | null
  person_name: string | null
  email: string | null
  sub_domain: string | null
  industry: Id[]
  product_ids: Id[]
  assets: Id[]
  currency_type: string | null
  frequency: string | null
  bill_start_date: string | null
  bill_end_date: string | null
}

/** A tenant as saved on the server. Some tenants hold the fields of their only company themselves. */
export interface Tenant extends TenantDetails, Omit<Company, 'name' | 'email' | 'active'> {
  active?: boolean
  client_type: string | null
  noof_companies: number | null
}

export interface TenantForm extends TenantDetails {
  /** Whether the tenant is a group of companies. A group has its own name. */
  isGroup: boolean
  /** Only the first company counts unless the tenant is a group. */
  companies: Company[]
}

const ownCompanies = ({ isGroup, companies }: Pick<TenantForm, 'isGroup' | 'companies'>) =>
  isGroup ? companies : companies.slice(0, 1)

export const newCompany = (email: string | null = ''): Company => ({
  id: 0,
  name: '',
  email,
  country: '',
  financial_year: '',
  currency: '',
  timezone: '',
  active: true,
})

export const newTenant = (): TenantForm => ({
  name: '',
  person_name: '',
  email: '',
  sub_domain: '',
  industry: [],
  product_ids: [],
  assets: [],
  currency_type: null,
  frequency: null,
  bill_start_date: null,
  bill_end_date: null,
  isGroup: false,
  companies: [newCompany()],
})

/** Returns the given number of companies: first the known ones, then new ones with this email address. */
export const companyRows = (count: number, known: readonly Company[], email: string | null) =>
  Array.from({ length: count }, (_, place) => known[place] ?? newCompany(email))

export const isGroup = ({ client_type }: Tenant) => Boolean(client_type) && client_type !== 'Single'

/** Returns the only company of a tenant. Without a type or a company, the tenant itself holds the values. */
function onlyCompany(tenant: Tenant, first?: Company): Company {
  if (first && tenant.client_type) return { ...first }
  const { country, financial_year, currency, timezone } = tenant
  return { ...newCompany(), ...first, country, financial_year, currency, timezone }
}

export const detailsOf = (tenant: TenantDetails): TenantDetails => ({
  name: tenant.name,
  person_name: tenant.person_name,
  email: tenant.email,
  sub_domain: tenant.sub_domain,
  industry: tenant.industry,
  product_ids: tenant.product_ids ?? [],
  assets: tenant.assets ?? [],
  currency_type: tenant.currency_type,
  frequency: tenant.frequency,
  bill_start_date: tenant.bill_start_date,
  bill_end_date: tenant.bill_end_date,
})

export const formOf = (tenant: Tenant, companies: Company[]): TenantForm => ({
  ...detailsOf(tenant),
  isGroup: isGroup(tenant),
  companies: isGroup(tenant)
    ? companyRows(
        tenant.noof_companies || companies.length,
        companies.map((company) => ({ ...company })),
        '',
      )
    : [onlyCompany(tenant, companies[0])],
})

export const OWNERS_DOMAIN = "Can't choose admin as Sub-Domain!"
export const TAKEN_DOMAIN = 'Subdomain Already exists!'
export const UNFIT_DOMAIN =
  'Use only letters, digits and hyphens in the sub-domain, and begin with a letter or digit.'

/** Returns the index of the first company without a financial year, or -1. */
export const placeWithoutYear = (form: Pick<TenantForm, 'isGroup' | 'companies'>) =>
  ownCompanies(form).findIndex(({ financial_year }) => !readYear(financial_year).start)

/** Returns why a tenant cannot be saved, or null. Its current sub-domain is always accepted. */
export function tenantProblem(form: TenantForm, storedDomain?: string): string | null {
  const domain = form.sub_domain?.trim()
  if (placeWithoutYear(form) >= 0)
    return form.isGroup ? 'please fill financialyears!' : 'please fill financialyear!'
  if (!form.email) return 'Please fill all mandatory fields!'
  if (!domain) return 'Please fill Subdomain!'
  if (domain === storedDomain) return null
  if (domain.toLowerCase() === 'admin') return OWNERS_DOMAIN
  return /^[a-z\d][\w-]*$/i.test(domain) ? null : UNFIT_DOMAIN
}

/** Returns the fields of the first company that are also saved on the tenant itself. */
export const valuesOfFirst = ([first]: readonly Company[]) => ({
  country: first?.country ?? null,
  financial_year: first?.financial_year ?? null,
  currency: first?.currency ?? null,
  timezone: first?.timezone ?? null,
})

/** Returns the request body for a tenant, including its companies. */
export function bodyOf({ isGroup, companies: all, ...details }: TenantForm) {
  const { name, email } = details
  const companies = ownCompanies({ isGroup, companies: all })
  return {
    ...details,
    client_type: isGroup ? 'Group' : 'Single',
    noof_companies: companies.length,
    ...valuesOfFirst(companies),
    entities: isGroup ? companies : companies.map((company) => ({ ...company, name, email })),
  }
}
export type TenantBody = ReturnType<typeof bodyOf>

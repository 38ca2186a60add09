import { pageClient } from '@/frame/requests/http'
import { notListed } from '@/kit/lists/not-listed'
import type { Attachment } from '@/kit/values/files'
import type { Id } from '@/kit/values/ids'
import { column } from '@/frame/masters/definition'
import { engagementMaster } from '../masters/engagement-master'
import { addressBody, toAddress, type Address } from './address'
import { attachmentBody } from './attachments'
import { toNumber } from './numbers'
import { leadScreens } from './screens'

/** Sends requests to the platform's service, which stores the leads. */
export const leadClient = pageClient(leadScreens.places.landing.path)

/** Prospective clients. */
export const leads = engagementMaster({
  title: 'Leads',
  one: 'lead',
  table: 'client_leads',
  wrapper: 'clienlead',
  client: leadClient,
  ...leadScreens,
  instead: () => notListed,
  columns: [column('Name', 'name'), column('Company', 'company'), column('Rating', 'lead_rating')],
})

export const RATINGS = ['Hot', 'Warm', 'Cold']

const TEXTS = [
  'new_lead_name',
  'name',
  'designation',
  'phone',
  'email',
  'website',
  'description',
  'lead_remark',
  'lead_rating',
  'n_of_work',
  'opp_area',
  'interaction',
  'date_of_interact',
] as const

export interface Lead extends Record<(typeof TEXTS)[number], string | null> {
  /** Whether the lead is an individual. */
  person: boolean | null
  /** The company if it is already a client. Otherwise `new_lead_name` holds its name. */
  crm_account_id: Id | null
  leadsources_id: Id | null
  campaigns_id: Id | null
  industry: Id | null
  fees: string | number | null
  no_of_emp: string | number | null
  anual_rev: string | number | null
  address: Address
  attachment: Attachment[] | null
}

/** The fields in the order in which they are sent. */
const MEMBERS = [
  'person',
  'crm_account_id',
  'new_lead_name',
  'name',
  'designation',
  'phone',
  'email',
  'website',
  'leadsources_id',
  'description',
  'fees',
  'no_of_emp',
  'industry',
  'anual_rev',
  'lead_remark',
  'lead_rating',
  'campaigns_id',
  'n_of_work',
  'opp_area',
  'interaction',
  'date_of_interact',
  'attachment',
]

export const toLead = (record: Record<string, unknown> = { person: false, attachment: [] }) =>
  ({
    ...Object.fromEntries(MEMBERS.map((field) => [field, record[field] ?? null])),
    industry: [record.industry].flat()[0] ?? null,
    address: toAddress(record),
  }) as Lead

export const leadBody = ({ address, attachment, ...lead }: Lead) => ({
  ...lead,
  industry: lead.industry === null ? [] : [lead.industry],
  fees: toNumber(lead.fees),
  no_of_emp: toNumber(lead.no_of_emp),
  anual_rev: toNumber(lead.anual_rev),
  ...addressBody({ '': address }),
  attachment: attachmentBody(attachment),
})

/** Whether a saved lead is the one that was sent. Several leads may have the same name. */
export const isSameLead = (stored: Record<string, unknown>, sent: Record<string, unknown>) =>
  [...TEXTS, 'crm_account_id'].every((field) => String(stored[field] ?? '') === String(sent[field] ?? ''))

import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import type { StoredRecord } from '@/frame/masters/definition'
import { given } from '@/frame/masters/given'
import { isSameLead, leadClient, leads } from './lead'

/**
 * Returns the saved leads that match the one sent. The list has too few fields to compare, so leads of the
 * same name are loaded one by one.
 */
export async function findLeads(sent: Record<string, unknown>): Promise<StoredRecord[]> {
  const listed = listOf<StoredRecord>(await leadClient.get(leads.list(true, given())))
  const namesakes = await Promise.all(
    listed
      .filter(({ name }) => name === sent.name)
      .map(async ({ id }) => ({ ...(await leadClient.get(path`client_leads/${id}`)).data.data, id })),
  )
  return namesakes.filter((lead) => isSameLead(lead, sent))
}

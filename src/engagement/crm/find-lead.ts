import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import type { StoredRecord } from '@/frame/masters/definition'
import { given } from '@/frame/masters/given'
import { isSameLead, leadClient, leads } from './lead'

/** The lead that was sent, if it was stored although no answer came; the list holds too little to tell. */
export async function findLead(sent: Record<string, unknown>): Promise<StoredRecord | undefined> {
  const listed = listOf<StoredRecord>(await leadClient.get(leads.list(true, given())))
  for (const { id } of listed.filter(({ name }) => name === sent.name).reverse()) {
    const { data } = await leadClient.get(path`client_leads/${id}`)
    if (isSameLead(data.data, sent)) return { ...data.data, id }
  }
}

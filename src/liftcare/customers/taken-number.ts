import { $api } from '@/frame/requests/http'
import { logFailure } from '@/kit/requests/log'
import { readNumber } from '@/kit/values/numbers'

/** A GST number that another customer has, with the message of the server. */
export interface TakenNumber {
  number: string
  message: string
}

/**
 * Checks whether a GST number belongs to another customer. Returns undefined if not, or if the check fails.
 */
export async function findTaken(number: string): Promise<TakenNumber | undefined> {
  try {
    const { data } = await $api.get<{ status?: number | string; message: string }>('check_cust_document', {
      params: { doc_id: number, doc_type: 'GST' },
    })
    if (readNumber(data.status) === 0) return { number, message: data.message }
  } catch (error) {
    logFailure('GST number in use', error)
  }
}

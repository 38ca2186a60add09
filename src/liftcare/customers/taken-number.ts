import { $api } from '@/frame/requests/http'
import { logFailure } from '@/kit/requests/log'

/** A GST number that a customer has already, and what the back end says of it. */
export interface TakenNumber {
  number: string
  message: string
}

/** Answers nothing when the number is free, or when nobody could say. */
export async function findTaken(number: string): Promise<TakenNumber | undefined> {
  try {
    const { data } = await $api.get<{ status?: number; message: string }>('check_cust_document', {
      params: { doc_id: number, doc_type: 'GST' },
    })
    if (data.status === 0) return { number, message: data.message }
  } catch (error) {
    logFailure('GST number in use', error)
  }
}

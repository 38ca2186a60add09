import type { AxiosResponse } from 'axios'
import type AlertPopup from '@/frame/dialogs/AlertPopup.vue'
import { ExplainedError, RejectedError } from '@/kit/requests/save-failure'
import { readNumber } from '@/kit/values/numbers'

interface Answer<Data> {
  /** 0 if the server rejected the record. */
  status?: number | string
  message?: string
  data: Data
}

/** Returns the saved record from a response. Throws if a successful response contains a rejection. */
export function savedIn<Data>({ data }: AxiosResponse<Answer<Data>>): Data {
  if (readNumber(data.status) === 0) throw new RejectedError(data.message)
  return data.data
}

/**
 * Runs `save` and returns whether it succeeded. The popup shows errors that have a message for the user.
 * Other errors are thrown.
 */
export async function saveOrSay(
  popup: InstanceType<typeof AlertPopup> | null,
  save: () => Promise<unknown>,
): Promise<boolean> {
  try {
    await save()
    return true
  } catch (error) {
    if (!(error instanceof ExplainedError) || !popup) throw error
    void popup.open(error.message)
    return false
  }
}

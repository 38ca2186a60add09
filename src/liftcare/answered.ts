import type { AxiosResponse } from 'axios'
import type AlertPopup from '@/frame/dialogs/AlertPopup.vue'
import { TellingError } from '@/kit/requests/save-failure'

interface Answer<Data> {
  /** 0 when the record was refused. */
  status?: number
  message?: string
  data: Data
}

/** The record in an answer, which can be a refusal too. */
export function savedIn<Data>({ data }: AxiosResponse<Answer<Data>>): Data {
  if (data.status === 0) throw new TellingError(data.message)
  return data.data
}

/** Saves, and says in the popup why that is refused; answers whether it is saved. */
export async function saveOrSay(
  popup: InstanceType<typeof AlertPopup> | null,
  save: () => Promise<unknown>,
): Promise<boolean> {
  try {
    await save()
    return true
  } catch (error) {
    if (!(error instanceof TellingError) || !popup) throw error
    void popup.open(error.message)
    return false
  }
}

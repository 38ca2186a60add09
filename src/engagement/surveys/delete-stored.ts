import { isAxiosError } from 'axios'
import { $tenant } from '@/frame/requests/http'

/** Deletes a record; one that has gone already, perhaps by a try whose answer was lost, is no failure. */
export async function deleteStored(address: string): Promise<void> {
  try {
    await $tenant.delete(address)
  } catch (error) {
    if (!isAxiosError(error) || error.response?.status !== 404) throw error
  }
}

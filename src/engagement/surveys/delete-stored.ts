import { isAxiosError } from 'axios'
import { $tenant } from '@/frame/requests/http'

/** Deletes a record. A 404 counts as success, because an earlier attempt may have deleted it. */
export async function deleteStored(address: string): Promise<void> {
  try {
    await $tenant.delete(address)
  } catch (error) {
    if (!isAxiosError(error) || error.response?.status !== 404) throw error
  }
}

import { isAxiosError } from 'axios'
import { PartlySavedError } from '@/kit/requests/save-failure'

/**
 * Waits until a row is added to a history. Its rows cannot be read back, so after a lost response the row
 * counts as saved: a retry might add it twice.
 */
export async function keepInHistory(answer: Promise<unknown>, kept: () => void) {
  await answer.catch((error: unknown) => {
    if (!isAxiosError(error) || error.response) throw error
    kept()
    throw new PartlySavedError(
      'The server did not answer, so the previous details may be missing from the history. They will not be sent again. Save again to continue.',
    )
  })
  kept()
}

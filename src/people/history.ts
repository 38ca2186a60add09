import { isAxiosError } from 'axios'
import { HalfwayError } from '@/kit/requests/save-failure'

/**
 * Adds a row to a history that nobody can read. After a lost answer it counts as `kept`: sent again, it would perhaps
 * stand there twice.
 */
export async function keepInHistory(answer: Promise<unknown>, kept: () => void) {
  await answer.catch((error: unknown) => {
    if (!isAxiosError(error) || error.response) throw error
    kept()
    throw new HalfwayError(
      'The server did not answer, so the previous details may be missing from the history. They will not be sent again. Save again to continue.',
    )
  })
  kept()
}

/*
 * Holds the shown agreement in shallow state and fills it through one repeatable read, which
 * passes the shared lists and the current version to `read`.
 */
import { shallowRef } from 'vue'
import { neededRead } from '@/kit/requests/needed-read'
import { latestOnly } from '@/kit/requests/latest-only'
import { readAgreementLists, type AgreementLists } from './stored'

/** Loads the quotation or contract that a page shows. `show` loads another version; 0 is the latest. */
export function useAgreement<Loaded>(read: (lists: AgreementLists, version: number) => Promise<Loaded>) {
  const agreement = shallowRef<Loaded>()
  const latest = latestOnly()
  let lists: ReturnType<typeof readAgreementLists> | undefined
  let version = 0

  const reading = neededRead(async () => {
    lists ??= readAgreementLists()
    const words = await lists.catch((error: unknown) => {
      // Forgets the rejected promise, so that the next attempt requests the lists again.
      lists = undefined
      throw error
    })
    const answer = await latest(read(words, version))
    if (answer !== undefined) agreement.value = answer
  })

  function show(chosen: number) {
    // Must be set before the reload, which reads it.
    version = chosen
    return reading.again()
  }
  return { agreement, reading, show }
}

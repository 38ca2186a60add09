import { logFailure } from '@/kit/requests/log'
import { neededRead, type NeededRead } from '@/kit/requests/needed-read'
import { sharedEntries } from '@/kit/requests/shared-record'

interface SharedRows<Entries extends object> {
  /** What they are called when two people have changed them. */
  name: string
  read(): Promise<Entries>
  held(): Entries
  take(entries: Entries): void
}

export interface ReadRows {
  reading: NeededRead
  /** Takes over what stands there now, where the user has not changed it. A read that fails says nothing of that. */
  refresh(): Promise<void>
}

/**
 * Rows of an item that its form holds. They are stored as a whole, so they are read once more before that: what others have
 * changed meanwhile stays.
 */
export function sharedRows<Entries extends object>({
  name,
  read,
  held,
  take,
}: SharedRows<Entries>): ReadRows {
  let merge: ReturnType<typeof sharedEntries<Entries>>
  const reading = neededRead(async () => {
    const entries: Entries = await read()
    merge = sharedEntries(entries, {}, name)
    take(entries)
  })
  return {
    reading,
    async refresh() {
      if (reading.state !== 'done') return
      const now = await read().catch((error: unknown) => logFailure(`Second look at ${name}`, error))
      if (now) take(merge(held(), now))
    },
  }
}

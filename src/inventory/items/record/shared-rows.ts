import { noneIfMissing } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { neededRead, type NeededRead } from '@/kit/requests/needed-read'
import { sharedEntries } from '@/kit/requests/shared-record'
import type { Id } from '@/kit/values/ids'

interface SharedRows<Entries extends object> {
  /** The name of the rows in the message about conflicting changes. */
  name: string
  read(): Promise<Entries>
  held(): Entries
  take(entries: Entries): void
}

export interface ReadRows {
  reading: NeededRead
  /** Merges the latest saved rows with the user's changes. Does nothing if they cannot be loaded. */
  refresh(): Promise<void>
}

/**
 * Returns the rows that are loading. For a new item, a 404 means that there are none. For a saved one it stays an
 * error, because saving replaces all its rows.
 */
export const rowsFor = <Row>(item: Id | null, rows: Promise<Row[]>): Promise<Row[]> =>
  item ? rows : noneIfMissing(rows)

/** Rows of an item in its form. Saving replaces all of them, so changes by others are merged first. */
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

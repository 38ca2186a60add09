import { foundOrNone, wasRejected } from './rejections'

/**
 * Remembers new records whose responses were lost, because they may have been saved. When sending several
 * records, look for these before the next attempt. A single record has `createOnce`.
 */
export function lostResponses<Item, Sent = Item>() {
  const lost = new Map<Item, Sent>()

  return {
    /**
     * Waits for the response to a new record. Remembers what was sent if that fails, unless it was rejected.
     */
    async expect<Answer>(item: Item, sent: Sent, answer: Promise<Answer>): Promise<Answer> {
      try {
        return await answer
      } catch (error) {
        if (!wasRejected(error)) lost.set(item, sent)
        throw error
      }
    },

    /**
     * Returns the records that were saved after all, each with its item. All other items can be sent again.
     */
    async find<Found>(
      read: (sent: readonly Sent[]) => Promise<readonly Found[]>,
      isSame: (found: Found, sent: Sent) => boolean,
    ): Promise<{ item: Item; sent: Sent; found: Found }[]> {
      if (!lost.size) return []
      const records = new Set(await foundOrNone(read([...lost.values()])))
      const stored = [...lost].flatMap(([item, sent]) => {
        const found = [...records].find((record) => isSame(record, sent))
        if (found === undefined) return []
        records.delete(found)
        return [{ item, sent, found }]
      })
      lost.clear()
      return stored
    },
  }
}

import { foundOrNone, wasRejected } from './rejections'

/**
 * New records whose answers were lost: they are perhaps stored all the same. Whoever sends several of them looks for these
 * before the next try; a single one has `createOnce`.
 */
export function lostResponses<Item, Sent = Item>() {
  const lost = new Map<Item, Sent>()

  return {
    /** Waits for the answer to a new record, and notes what was sent of it unless that was refused. */
    async expect<Answer>(item: Item, sent: Sent, answer: Promise<Answer>): Promise<Answer> {
      try {
        return await answer
      } catch (error) {
        if (!wasRejected(error)) lost.set(item, sent)
        throw error
      }
    },

    /** Those that are stored after all, each with a record of its own. The others can be sent again. */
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

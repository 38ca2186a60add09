import { isTimeout } from './save-failure'

interface SendOutcome<Item, Answer> {
  done: { item: Item; answer: Answer }[]
  failed: { item: Item; error: unknown }[]
}

interface SendOptions {
  /** The number of requests that run at the same time. */
  atOnce?: number
  /** Called after each request, whether it has succeeded or failed. */
  progress?: (ended: number, all: number) => void
}

/**
 * Sends the items, and never throws. Returns what has succeeded and what has failed, both in the order of the
 * items. To retry, send only the failed items. New records among them may have been saved: `lostResponses`
 * finds them. Each timeout reduces the number of parallel requests. When none is left, the remaining items
 * are not sent and count as failed.
 */
export async function sendAll<Item, Answer>(
  items: readonly Item[],
  send: (item: Item, index: number) => Promise<Answer>,
  { atOnce = 6, progress }: SendOptions = {},
): Promise<SendOutcome<Item, Answer>> {
  const all = [...items]
  const outcomes = new Array<PromiseSettledResult<Answer> | undefined>(all.length)
  let next = 0
  let ended = 0
  let silence: PromiseRejectedResult | undefined

  async function work() {
    while (next < all.length) {
      const index = next++
      try {
        outcomes[index] = { status: 'fulfilled', value: await send(all[index]!, index) }
      } catch (reason) {
        const outcome: PromiseRejectedResult = { status: 'rejected', reason }
        outcomes[index] = outcome
        if (isTimeout(reason)) silence = outcome
      }
      progress?.(++ended, all.length)
      if (silence === outcomes[index]) return
    }
  }
  await Promise.all(Array.from({ length: Math.min(atOnce, all.length) }, work))

  const result: SendOutcome<Item, Answer> = { done: [], failed: [] }
  all.forEach((item, index) => {
    const outcome = outcomes[index] ?? silence!
    if (outcome.status === 'fulfilled') result.done.push({ item, answer: outcome.value })
    else result.failed.push({ item, error: outcome.reason })
  })
  return result
}

/** Sends every item, and then throws if one has failed. For steps that are repeated as a whole. */
export async function sendEach<Item>(items: readonly Item[], send: (item: Item) => Promise<unknown>) {
  const { failed } = await sendAll(items, send)
  if (failed[0]) throw failed[0].error
}

/** Like `filter`, with an asynchronous check. */
export async function filterAsync<Item>(items: readonly Item[], ask: (item: Item) => Promise<boolean>) {
  const answers = await Promise.all(items.map(ask))
  return items.filter((_, place) => answers[place])
}

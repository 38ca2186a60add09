import { isTimeout } from './save-failure'

interface SendOutcome<Item, Answer> {
  done: { item: Item; answer: Answer }[]
  failed: { item: Item; error: unknown }[]
}

interface SendOptions {
  /** How many writes run at the same time. */
  atOnce?: number
  /** Told after each write, whatever its outcome. */
  progress?: (ended: number, all: number) => void
}

/**
 * Writes every item and never throws: the outcome names what was stored and what failed, both in the order of
 * the items. A second try sends `failed.map(({ item }) => item)` and so creates nothing twice. When no answers come any
 * more, the rest is not tried and counts as failed: nobody waits a minute for each few of many.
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

/** Writes every item as well, and then throws when one has failed: for a step that is taken again as a whole. */
export async function sendEach<Item>(items: readonly Item[], send: (item: Item) => Promise<unknown>) {
  const { failed } = await sendAll(items, send)
  if (failed[0]) throw failed[0].error
}

/** Those of which a request says so, such as the records that have no lines yet. */
export async function filterAsync<Item>(items: readonly Item[], ask: (item: Item) => Promise<boolean>) {
  const answers = await Promise.all(items.map(ask))
  return items.filter((_, place) => answers[place])
}

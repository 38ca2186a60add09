import { shallowRef } from 'vue'

/** Waits for the newest of several requests, and ignores the responses and errors of earlier ones. */
interface Latest {
  /** Returns the response, or undefined if there has been a newer request. */
  <Answer>(asked: Promise<Answer>): Promise<Answer | undefined>
  /** Whether the newest request is still running (reactive). */
  readonly waiting: boolean
  /** Ignores the request that is still running. */
  drop(): void
}

export function latestOnly(): Latest {
  let newest = 0
  const waiting = shallowRef(false)

  async function ask<Answer>(asked: Promise<Answer>) {
    const mine = ++newest
    waiting.value = true
    try {
      const answer = await asked
      return mine === newest ? answer : undefined
    } catch (error) {
      if (mine === newest) throw error
    } finally {
      if (mine === newest) waiting.value = false
    }
  }

  function drop() {
    newest++
    waiting.value = false
  }

  return Object.defineProperty(Object.assign(ask, { drop }), 'waiting', {
    get: () => waiting.value,
  }) as unknown as Latest
}

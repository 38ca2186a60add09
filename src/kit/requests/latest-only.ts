import { shallowRef } from 'vue'

/** Asks one question after another; an answer or error that a newer question has overtaken is dropped. */
interface Latest {
  /** The answer, or undefined when it came too late. */
  <Answer>(asked: Promise<Answer>): Promise<Answer | undefined>
  /** Whether the newest question still waits for its answer (reactive). */
  readonly waiting: boolean
  /** Gives up the question that still waits. */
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

/** Returns a function that loads something once, and again only after a failure. */
export function readOnce<Answer>(read: () => Promise<Answer>): () => Promise<Answer> {
  let answer: Promise<Answer> | null = null
  return () =>
    (answer ??= read().catch((error: unknown) => {
      answer = null
      throw error
    }))
}

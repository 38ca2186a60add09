import type { Id } from '@/kit/values/ids'

/** The filters of a list as its reader expects them: what is chosen, or the word that stands for nothing chosen. */
export const withPlaceholders = (
  words: Readonly<Record<string, string>>,
  chosen: Readonly<Record<string, readonly Id[]>>,
) =>
  Object.fromEntries(
    Object.entries(words).map(([key, word]) => [key, chosen[key]?.length ? chosen[key] : word]),
  )

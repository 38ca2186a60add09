import type { Id } from '../values/ids'

/** A message as it stands in a conversation. */
export interface ShownMessage {
  content: string
  /** When it was sent, as the user reads it. */
  date: string
  /** 1 when the user has written it, else 0. */
  me: 0 | 1
}

/** Somebody to whom the user can write. */
export interface Person {
  id: Id
  name: string
}

/** What is being typed. */
export interface Draft {
  content: string
}

/** Makes a message of a draft. Each call of what it answers is another try to send the same message. */
export type Compose = (draft: Draft, to: Id) => () => Promise<unknown>

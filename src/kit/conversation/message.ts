import type { Id } from '../values/ids'

/** A message as a conversation shows it. */
export interface ShownMessage {
  content: string
  /** When the message was sent, formatted for display. */
  date: string
  /** 1 if the user wrote the message, otherwise 0. */
  me: 0 | 1
}

/** Someone to whom the user can write. */
export interface Person {
  id: Id
  name: string
}

export interface Draft {
  content: string
}

/** Prepares a message. Each call of the returned function tries to send that same message. */
export type Compose = (draft: Draft, to: Id) => () => Promise<unknown>

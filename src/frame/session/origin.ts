import { session } from './session'

/** The entity for which records are created, and the user who creates them. */
export interface Origin {
  entity: string
  user: string
}

/**
 * Returns the current entity and user. Functions that save several records keep this, also for retries: the
 * user may switch to another entity in the meantime.
 */
export const currentOrigin = (): Origin => ({
  entity: session.text('ENTITY_ID'),
  user: session.text('USER_ID'),
})

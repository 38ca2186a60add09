import { session } from './session'

/** The company for which records are made, and who makes them. */
export interface Origin {
  entity: string
  user: string
}

/**
 * Whatever writes record after record takes this once and keeps it, also for another try: meanwhile the user can go to
 * another company in a second window.
 */
export const currentOrigin = (): Origin => ({
  entity: session.text('ENTITY_ID'),
  user: session.text('USER_ID'),
})

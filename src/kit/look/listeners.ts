import { trimEmails } from '../fields/email'
import { typeOver } from '../fields/type-over'
import { ignoreSecondClicks } from './second-clicks'

/** Starts the listeners that make all fields and buttons answer to mouse and keyboard as users expect. */
export function startListeners() {
  typeOver()
  trimEmails()
  ignoreSecondClicks()
}

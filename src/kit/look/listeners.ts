import { trimContacts } from '../fields/email'
import { followFields } from '../fields/list-place'
import { trimPastedText } from '../fields/pasted-text'
import { keepSelectClosed, keepSelectFocus } from '../fields/select-focus'
import { typeOver } from '../fields/type-over'
import { followMovedControls } from './moved-clicks'
import { ignoreSecondClicks } from './second-clicks'

/** Starts the listeners that make all fields and buttons answer to mouse and keyboard as users expect. */
export function startListeners() {
  typeOver()
  followFields()
  trimContacts()
  trimPastedText()
  keepSelectFocus()
  keepSelectClosed()
  ignoreSecondClicks()
  followMovedControls()
}

import { trimContacts } from '../fields/email'
import { followFields } from '../fields/list-place'
import { preventSuggestions } from './form-history'
import { followMovedControls } from './moved-clicks'
import { cleanPastedText } from './pasted-text'
import {
  chooseMarkedEntry,
  followTypedWord,
  keepQuestionFocus,
  keepSelectClosed,
  keepSelectFocus,
} from './pick-keys'
import { ignoreSecondClicks } from './second-clicks'
import { ignoreStrayKeys } from './stray-keys'
import { skipSmallButtons } from './tab-stops'
import { typeOver } from './type-over'

/**
 * Makes the Enter key of Android's keyboards count. They send it while the last word is still being composed,
 * and Vuetify ignores it then. Asian input methods, whose Enter only accepts a word, send another key code.
 */
function acceptEnterInWords() {
  window.addEventListener(
    'keydown',
    (event) => {
      if (event.isComposing && event.keyCode === 13)
        Object.defineProperty(event, 'isComposing', { value: false })
    },
    true,
  )
}

/** Starts the listeners that make all fields and buttons respond to mouse and keyboard as users expect. */
export function startListeners() {
  acceptEnterInWords()
  typeOver()
  followFields()
  trimContacts()
  cleanPastedText()
  keepSelectFocus()
  keepSelectClosed()
  chooseMarkedEntry()
  keepQuestionFocus()
  followTypedWord()
  skipSmallButtons()
  ignoreSecondClicks()
  ignoreStrayKeys()
  followMovedControls()
  preventSuggestions()
}

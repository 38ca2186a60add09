/*
 * Puts copied addresses into a real email input and checks what the `change` listener leaves
 * there. `trimContacts` registers that listener once on the document, so each case attaches its
 * own field and removes it again.
 */
import { expect, test } from 'vitest'
import { trimContacts } from './email'

trimContacts()

test.each([
  ['Ravi Menon <ravi@plant.co>', 'ravi@plant.co'],
  ['"ravi@plant.co" <ravi@plant.co>; ', 'ravi@plant.co'],
  ["'ravi@plant.co'", 'ravi@plant.co'],
  ['mailto:ravi@plant.co', 'ravi@plant.co'],
  ['ravi@plant.co,', 'ravi@plant.co'],
  ["r.o'neil+1@plant.co", "r.o'neil+1@plant.co"],
  ['ravi@plant.co, asha@plant.co', 'ravi@plant.co, asha@plant.co'],
  ['Ravi <ravi@plant.co>, Asha <asha@plant.co>', 'Ravi <ravi@plant.co>, Asha <asha@plant.co>'],
  // May have been meant as "ravi.menon@plant.co".
  ['ravi menon@plant.co', 'ravi menon@plant.co'],
])('turns the email address "%s" into "%s"', (entered, kept) => {
  const field = document.createElement('input')
  document.body.append(field)
  field.type = 'email'
  field.value = entered
  // Without `bubbles`, the event would never reach the listener on the document.
  field.dispatchEvent(new Event('change', { bubbles: true }))
  expect(field.value).toBe(kept)
  field.remove()
})

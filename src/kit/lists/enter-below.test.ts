/*
 * Checks when Tab in a field may leave the rows for the next page, depending on what follows that
 * field; with Shift it never may.
 */
import { expect, test } from 'vitest'
import { leavesRows } from './enter-below'

const FIELD = '<td><input type="text"></td>'

test.each([
  ['the last field', true, ''],
  ['a field with its own icon', true, '<td><button tabindex="-1"></button></td>'],
  ['a field before "Add another month"', true, '<td><button data-lines="add"></button></td>'],
  ['a field before a locked "SAVE"', true, '<td><button disabled></button></td>'],
  ['a field before "SAVE"', false, '<td><button></button></td>'],
  ['a field before a tick', false, '<td><input type="checkbox"></td>'],
  ['a field above the last one', false, `</tr><tr>${FIELD}`],
])('Tab may open the next page from %s: %s', (_, leaves, next) => {
  // The button in the first cell precedes the field and must not count. In the last case the
  // focused field is the first of two, so it does not end the rows.
  document.body.innerHTML = `<table><tr><td><button></button></td>${FIELD}${next}</tr></table>`
  document.querySelector('input')!.focus()
  const press = (shiftKey: boolean) =>
    leavesRows(new KeyboardEvent('keydown', { key: 'Tab', shiftKey }), document.querySelector('table')!)
  expect([press(false), press(true)]).toEqual([leaves, false])
})

import { expect, test } from 'vitest'
import { leavesRows } from './enter-below'

const FIELD = '<td><input type="text"></td>'

test.each([
  ['the last field', '', true],
  ['a field with its own icon', '<td><button tabindex="-1"></button></td>', true],
  ['a field before "Add another month"', '<td><button data-lines="add"></button></td>', true],
  ['a field before a locked "SAVE"', '<td><button disabled></button></td>', true],
  ['a field before "SAVE"', '<td><button></button></td>', false],
  ['a field before a tick', '<td><input type="checkbox"></td>', false],
  ['a field above the last one', `</tr><tr>${FIELD}`, false],
])('Tab may open the next page from %s: %s', (_, next, leaves) => {
  document.body.innerHTML = `<table><tr><td><button></button></td>${FIELD}${next}</tr></table>`
  document.querySelector('input')!.focus()
  const press = (shiftKey: boolean) =>
    leavesRows(new KeyboardEvent('keydown', { key: 'Tab', shiftKey }), document.querySelector('table')!)
  expect([press(false), press(true)]).toEqual([leaves, false])
})

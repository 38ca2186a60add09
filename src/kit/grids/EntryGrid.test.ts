/*
 * Drives a mounted `EntryGrid` through pasted text, keys, clicks and typing, and then checks the
 * rows, the focus and the messages. The grid writes into the same reactive rows that a test holds,
 * so results can be read from them directly. Fields are found by their `aria-label`, which joins
 * the name of the row and the heading of the column, as in "Rent, Apr". Keys go to whatever has
 * the focus, so a test has to focus a field before it presses one.
 */
import { expect, test } from 'vitest'
import { h, reactive } from 'vue'
import { afterThisTest } from '../../../test/cleanup'
import { mount } from '../../../test/mount'
import { settle } from '../../../test/person'
import { toasts } from '../messages/toast'
import EntryGrid from './EntryGrid.vue'
import { sheetCells } from './from-sheet'
import type { GridColumn } from './grid-columns'

const field = (label: string) => document.querySelector<HTMLInputElement>(`input[aria-label="${label}"]`)!

/**
 * Uses a plain event with its own `clipboardData`, whose `getData` returns the text whatever
 * format is asked for.
 */
function paste(label: string, text: string) {
  const event = new Event('paste', { bubbles: true, cancelable: true })
  field(label).dispatchEvent(Object.assign(event, { clipboardData: { getData: () => text } }))
  return settle()
}

/**
 * Returns the label of the field that has the focus afterwards, or null if the focused element has
 * none. `more` adds modifiers such as `shiftKey`.
 */
async function press(key: string, more = {}) {
  const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true, ...more })
  document.activeElement!.dispatchEvent(event)
  await settle()
  return document.activeElement!.getAttribute('aria-label')
}

interface Cost {
  name: string
  apr: unknown
  may: unknown
}
/**
 * A row named "Sum" has locked numbers, so tests include one wherever pasting, copying or moving
 * has to pass over cells.
 */
const number = { entry: 'number', locked: ({ name }: Cost) => name === 'Sum' } as const
const columns: GridColumn<Cost>[] = [
  { value: 'name', text: 'Name' },
  { ...number, value: 'apr', text: 'Apr', sum: true, copies: ['down', 'right'] },
  { ...number, value: 'may', text: 'May' },
]

/**
 * The "Sum" row starts with 9 in April, which shows whether a locked value was overwritten. All
 * other amounts start as null.
 */
function showCosts(names: string[], more: GridColumn<Cost>[] = []) {
  const rows = reactive<Cost[]>(names.map((name) => ({ name, apr: name === 'Sum' ? 9 : null, may: null })))
  const person = mount(EntryGrid, () => ({ label: 'Costs', rows, columns: [...columns, ...more] }))
  return { rows, person, amounts: () => rows.map(({ apr, may }) => [apr, may]) }
}

test('reads copied cells with tabs, line breaks and quotes', () => {
  expect(sheetCells('1\t"two ""2""\n lines"\r\n\t4\r\n')).toEqual([
    ['1', 'two "2"\n lines'],
    ['', '4'],
  ])
  expect(sheetCells('5,00,000\n')).toEqual([['5,00,000']])
  // Only a blank row at the end is dropped, as the product of the final line break. A blank first
  // row stays, or the values below it would move up.
  expect(sheetCells('\n7')).toEqual([[''], ['7']])
})

test('shows what is missing below an empty number until it is typed', async () => {
  const { person } = showCosts(
    ['Rent'],
    [{ value: 'may', text: 'Jun', entry: 'number', needed: 'Required*' }],
  )
  await person.see('Required*')
  // A zero counts as typed, so the note has to disappear.
  await person.fill('Rent, Jun', '0')
  await person.missAfterwards('Required*')
})

test('pastes from the focused cell on, and leaves out values for locked cells and beyond the edge', async () => {
  const { amounts, rows, person } = showCosts(['Rent', 'Power', 'Sum', 'Tax'])
  // The pasted row for Power has an empty second cell, which has to clear this 3.
  rows[1]!.may = '3'
  // The four pasted rows meet Power, Sum, Tax and the end of the table. The 7 has no column and
  // the 6 no row, which makes 2 beyond the edge; the 1 and 2 hit the locked Sum. Empty cells are
  // not counted. "12.5.5" and "-8" are entered although they are wrong, so that the user sees and
  // corrects them.
  await paste('Power, Apr', '5,00,000\t\t7\r\n1\t2\t\r\n12.5.5\t-8\t\r\n6\t\t\r\n')
  expect(amounts()).toEqual([
    [null, null],
    ['500000', null],
    [9, null],
    ['12.5.5', '-8'],
  ])
  expect(toasts[0]!.message).toBe(
    'Values left out: 2 for cells that cannot be changed, 2 beyond the edge of the table',
  )
  await person.see('Tax, Apr: Enter a number')
  await person.fill('Tax, Apr', '12.5')
  await person.see('Tax, May: Not less than 0')
  await person.fill('Tax, May', '8')
  await person.missAfterwards('Tax, May:')
  // 500000 + 9 + 12.5: the locked cell counts in the total too.
  expect(person.text()).toContain('Total 5,00,021.5')
})

test('lets a column convert pasted text, even for a single cell', async () => {
  // Takes the place of the browser's `execCommand`: it replaces the text of the focused cell and
  // reports it as input. So the cell needs the focus before a single value is pasted.
  const insert = (_command: string, _shown?: boolean, text = '') => {
    const cell = document.activeElement as HTMLInputElement
    cell.value = text
    return cell.dispatchEvent(new Event('input', { bubbles: true }))
  }
  document.execCommand = insert
  afterThisTest(() => Reflect.deleteProperty(document, 'execCommand'))
  const pasted = (text: string) => text.replace('nil', '0')
  const { rows } = showCosts(['Power', 'Rent'], [{ entry: 'number', value: 'jun', text: 'Jun', pasted }])
  field('Power, Jun').focus()
  await paste('Power, Jun', 'nil')
  // Starts one column further left, so "nil" reaches Jun as the second cell of its row and is
  // converted there, while May takes its values unchanged.
  await paste('Power, May', '4\tnil\n5\t6\n')
  expect(rows).toMatchObject([
    { may: '4', jun: '0' },
    { may: '5', jun: '6' },
  ])
  field('Rent, Jun').focus()
  // The final line break adds no second row, so this still counts as one cell. It replaces the 6
  // pasted before.
  await paste('Rent, Jun', 'nil\n')
  expect(rows[1]).toMatchObject({ jun: '0' })
})

test('moves between cells by keyboard, and copies values only into editable cells', async () => {
  const { amounts, person } = showCosts(['Rent', 'Sum', 'Tax'])
  await person.fill('Rent, Apr', '4')
  field('Rent, Apr').focus()
  // The locked Sum is skipped. From the last row, Enter goes on at the top of the next column.
  expect(await press('ArrowDown')).toBe('Tax, Apr')
  expect(await press('Enter')).toBe('Rent, May')
  expect(await press('ArrowLeft')).toBe('Rent, Apr')
  await person.click('Copy Rent Apr to all below')
  await person.click('Copy Rent Apr to the right')
  expect(amounts()).toEqual([
    ['4', '4'],
    [9, null],
    ['4', null],
  ])
})

test('goes through the fields of a card with Enter before the next card', async () => {
  showCosts(['Rent', 'Sum', 'Tax'])
  await settle()
  // On a phone, cards have no headings above them.
  document.querySelector('thead')!.style.display = 'none'
  field('Rent, Apr').focus()
  // With the headings hidden, Enter goes across the row first, where it would otherwise go down
  // the column.
  expect(await press('Enter')).toBe('Rent, May')
  expect(await press('Enter')).toBe('Tax, Apr')
  expect(await press('Enter', { shiftKey: true })).toBe('Rent, May')
})

test('keeps the focus in the cell when a browser focuses the element around a pressed copy button', async () => {
  showCosts(['Rent', 'Tax'])
  await settle()
  const button = document.querySelector('[title="Copy Rent Apr"]')!
  // Imitates the browser by focusing the nearest focusable element around the button. The focus
  // has to end up in the same table cell.
  button.parentElement!.closest<HTMLElement>('[tabindex]')?.focus()
  expect(document.activeElement!.closest('td')).toBe(button.closest('td'))
})

test('redraws only the edited cell of a long table', async () => {
  let drawn = 0
  const names = Array.from({ length: 900 }, (_, index) => `Cost ${index}`)
  // `shows` runs whenever a cell of this column is drawn, so `drawn` counts those cells.
  const { person, rows } = showCosts(names, [{ value: 'seen', text: 'Seen', shows: () => ++drawn && 'yes' }])
  // Far fewer than the 900 lines are drawn at first.
  expect(drawn).toBeLessThan(100)
  drawn = 0
  await person.fill('Cost 3, Apr', '5')
  expect(rows[3]!.apr).toBe('5')
  // Typing into the Apr cell must not redraw the Seen column, not even in the same line.
  expect(drawn).toBe(0)
})

test('Tab continues in the next line of a long table, even if it is not drawn yet', async () => {
  showCosts(Array.from({ length: 90 }, (_, index) => `Cost ${index}`))
  await settle()
  const drawn = document.querySelectorAll('[data-line]').length
  // Names count from 0, so this is the last line drawn so far, and `drawn` is the number of the
  // next one.
  field(`Cost ${drawn - 1}, May`).focus()
  expect(await press('Tab')).toBe(`Cost ${drawn}, Apr`)
  // A dispatched key event does not move the focus by itself. That it stays shows that the grid
  // leaves this step to the browser.
  expect(await press('Tab', { shiftKey: true })).toBe(`Cost ${drawn}, Apr`)
})

test('Tab skips lines without fields, and leaves adjacent lines to the browser', async () => {
  showCosts(['Rent', 'Sum', 'Sum', 'Power', 'Water'])
  field('Rent, May').focus()
  // Both Sum lines have no fields, so the browser could not be relied on to find the next one.
  expect(await press('Tab')).toBe('Power, Apr')
  expect(await press('Tab', { shiftKey: true })).toBe('Rent, May')
  field('Power, May').focus()
  expect(await press('Tab')).toBe('Power, May')
})

test('focuses the line that a button has added, and after a removal the line now in its place', async () => {
  const bills = reactive([
    { name: 'May', parts: [{ tax: '1' }] },
    { name: 'June', parts: [{ tax: '2' }] },
  ])
  const columns = [
    { value: 'name', text: 'Bill', spans: true },
    { value: 'tax', text: 'Tax', entry: 'number' },
    { value: 'add', text: '' },
  ]
  const parts = ({ parts }: (typeof bills)[number]) => parts
  // Only the last part of a bill shows the buttons, so adding a part moves them to the new line.
  const person = mount(EntryGrid, () => ({ label: 'Bills', rows: bills, columns, parts }), {
    'cell.add': ({ row, part }: { row: (typeof bills)[number]; part: object }) =>
      part === row.parts.at(-1) && [
        h('button', { onClick: () => row.parts.push({ tax: '' }) }, `Add to ${row.name}`),
        row.parts.length > 1 && h('button', { onClick: () => row.parts.pop() }, `Remove from ${row.name}`),
      ],
  })
  const button = [...document.querySelectorAll('button')].find((one) => one.textContent === 'Add to May')!
  button.focus()
  await person.click('Add to May')
  const lineInHand = () => document.activeElement!.closest('[data-line]')?.getAttribute('data-line')
  expect(lineInHand()).toBe('1')

  ;(document.activeElement as HTMLElement).blur()
  await person.click('Remove from May')
  expect(lineInHand()).toBe('1')
})

interface Lift {
  code: string
  deposit: unknown
  periods: { years: unknown; start: string | null }[]
}

test('pastes into cells that span several lines', async () => {
  // Makes a new object each time, because two lines sharing one would both change when either is
  // filled.
  const period = () => ({ years: null, start: null })
  const lifts = reactive<Lift[]>([
    { code: 'L1', deposit: null, periods: [period(), period()] },
    { code: 'L2', deposit: null, periods: [] },
    { code: 'L3', deposit: null, periods: [period()] },
  ])
  const liftColumns: GridColumn<Lift, Lift['periods'][number]>[] = [
    { value: 'code', text: 'Lift', spans: true },
    { value: 'deposit', text: 'Deposit', entry: 'number', spans: true },
    { value: 'years', text: 'Years', entry: 'number' },
    { value: 'start', text: 'Start', entry: 'date', days: () => ({ min: '2026-01-01' }) },
  ]
  mount(EntryGrid, () => ({
    label: 'Periods',
    rows: lifts,
    columns: liftColumns,
    parts: ({ periods }: Lift) => periods,
  }))
  // Deposit spans the lines of a lift, so the values go to L1, L2 and L3 and skip the second line
  // of L1.
  await paste('L1, Deposit', '1\n2\n3\n')
  // Dates are read with the day first: 01/04/2026 is 1 April. The second date is before the `min`
  // of its column, so it is left out and its cell stays null.
  await paste('L1, Years', '2\t01/04/2026\n1\t31-12-2025\n')
  expect(lifts.map(({ deposit }) => deposit)).toEqual(['1', '2', '3'])
  expect(lifts[0]!.periods).toEqual([
    { years: '2', start: '2026-04-01' },
    { years: '1', start: null },
  ])
  expect(toasts[0]!.message).toBe('Values left out: 1 that do not fit their cells')
  // The second line of L1 lacks the two spanning cells. L2 has no periods but still gets a full
  // line.
  expect([...document.querySelectorAll('tr[data-line]')].map((line) => line.children.length)).toEqual([
    4, 2, 4, 4,
  ])
})

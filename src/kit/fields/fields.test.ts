/*
 * Mounts form fields in a small host and checks three things that can differ: the value the host
 * holds, the text the field shows and the message below it. In tests with a reactive state, a
 * handler usually writes what the field emits into that state, and the state flows back as
 * `modelValue`. Input comes from the `person` helper, or from hand-made DOM events where the exact
 * event or the focus matters. Rendering is asynchronous, so checks that follow a direct change to
 * the state or a raw event wait with `settle` first.
 */
import { expect, test, vi } from 'vitest'
import { h, reactive } from 'vue'
import { afterThisTest } from '../../../test/cleanup'
import { mount } from '../../../test/mount'
import { settle } from '../../../test/person'
import { readNumber } from '../values/numbers'
import ConvertedField from './ConvertedField.vue'
import DateField from './DateField.vue'
import FilePick from './FilePick.vue'
import NumberField from './NumberField.vue'
import { required } from './required'
import RowList from './RowList.vue'
import TimeField from './TimeField.vue'

test('removes a row without changing the others, and replaces the last one with an empty row', async () => {
  const state = reactive({ rows: [{ name: 'A' }, { name: 'B' }, { name: 'C' }] })
  const person = mount(RowList, () => ({
    columns: [{ value: 'name', text: 'Name', kind: 'text' }],
    blank: () => ({ name: '' }),
    modelValue: state.rows,
    'onUpdate:modelValue': (rows: { name: string }[]) => (state.rows = rows),
  }))
  const fields = () => [...document.querySelectorAll<HTMLInputElement>('.line input')]
  const remove = async (index: number) => {
    document.querySelectorAll<HTMLElement>('[title="Remove"]')[index]?.click()
    await settle()
  }
  // Keeps the input element of row C itself. The identity check after the removal fails if the
  // list reuses B's element for C's text, which comparing values alone would not reveal.
  const last = fields()[2]

  await remove(1)
  expect(fields().map(({ value }) => value)).toEqual(['A', 'C'])
  expect(fields()[1]).toBe(last)
  await person.click('Add')
  await person.fill('Name', 'first')
  // "Add" appended an empty row at the end, while the text went into the first field named "Name"
  // and replaced "A".
  expect(state.rows).toEqual([{ name: 'first' }, { name: 'C' }, { name: '' }])

  // There are three rows, so the third removal hits the only one left. The list must then hold a
  // row made by `blank` instead of becoming empty.
  for (let i = 0; i < 3; i++) await remove(0)
  expect(state.rows).toEqual([{ name: '' }])
})

test('checks the end of a range against the start in the same row, for dates and numbers', async () => {
  const state = reactive({ rows: [{ from: '2026-03-01', to: null, least: 5, most: 7 }] })
  const person = mount(RowList, () => ({
    modelValue: state.rows,
    columns: [
      { kind: 'date', value: 'to', text: 'To', follows: 'from' },
      { kind: 'number', value: 'most', text: 'Most', follows: 'least' },
    ],
    blank: () => ({}),
  }))
  // One day before the start in `from`, 1 March 2026.
  await person.fill('To', '28-02-2026')
  expect(person.reads('Not before 01-03-2026')).toBe(true)
  await person.fill('Most', '4')
  expect(person.reads('Not less than 5')).toBe(true)
  // Changes only the start: 4 is not less than 4, so the message at "Most" has to go although
  // nobody touched that field.
  state.rows[0]!.least = 4
  await person.missAfterwards('Not less than')
})

/** Returns the message below the only field. */
const shownMessage = () => document.querySelector('.v-messages')!.textContent

const UNREAD = 'Please enter valid date (DD-MM-YYYY)'

// `shown` is given only where the field rewrites the text. Text that cannot be read as a date is
// held as null and stays visible, while a readable date outside the range is still held, with a
// message. Two-digit years may fall in either century: 26 gives 2026, but 65 gives 1965.
test.each<[text: string, held: string | null, refusal: string, shown?: string]>([
  ['05-03-2026', '2026-03-05', ''],
  ['31-02-2026', null, UNREAD],
  ['05-03', null, UNREAD],
  ['5.3.2026', '2026-03-05', '', '05-03-2026'],
  ['05/03/2026', '2026-03-05', '', '05-03-2026'],
  ['5-3-26', '2026-03-05', '', '05-03-2026'],
  ['05032026', '2026-03-05', '', '05-03-2026'],
  ['5-3-65', '1965-03-05', 'Not before 01-01-2026', '05-03-1965'],
  ['5326', null, UNREAD],
  ['०५-०३-२०२६', null, UNREAD],
  ['31-12-2025', '2025-12-31', 'Not before 01-01-2026'],
  ['01-01-2027', '2027-01-01', 'Not after 31-12-2026'],
  ['', null, ''],
])('reads the typed date %j as %j, with the message %j', async (text, held, refusal, shown = text) => {
  // Starts with a valid date, so that a null afterwards proves that the field cleared the old
  // value.
  const state = reactive<{ date: string | null }>({ date: '2026-01-10' })
  const person = mount(DateField, () => ({
    label: 'From',
    min: '2026-01-01 00:00:00',
    max: '2026-12-31',
    modelValue: state.date,
    'onUpdate:modelValue': (date: string | null) => (state.date = date),
  }))
  expect(await person.valueOf('From')).toBe('10-01-2026')
  await person.fill('From', text)
  expect(state.date).toBe(held)
  expect(await person.valueOf('From')).toBe(shown)
  expect(shownMessage()).toBe(refusal)
})

test('completes a short date before the arrow key moves into the calendar', () => {
  const update = vi.fn()
  mount(DateField, () => ({ label: 'Day', 'onUpdate:modelValue': update }))
  const field = document.querySelector('input')!
  field.value = '5-3-26'
  field.dispatchEvent(new Event('input', { bubbles: true }))
  // Other calls are allowed at this point. Only the completed date must not be emitted while the
  // user may still be typing.
  expect(update).not.toHaveBeenCalledWith('2026-03-05')
  field.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowDown', bubbles: true }))
  expect(update).toHaveBeenLastCalledWith('2026-03-05')
})

test('accepts a saved end before its start until one of them changes', async () => {
  // The saved end is one day before the start, which a new entry could not be.
  const state = reactive({ start: '2026-01-01', end: '2025-12-31' as string | null })
  const person = mount(DateField, () => ({
    label: 'To',
    min: state.start,
    modelValue: state.end,
    'onUpdate:modelValue': (date: string | null) => (state.end = date),
  }))
  await person.fill('To', '30-12-2025')
  expect(person.reads('Not before 01-01-2026')).toBe(true)
  // Typing the saved end again is accepted, because neither it nor the start differs from what was
  // saved.
  await person.fill('To', '31-12-2025')
  expect(person.reads('Not before')).toBe(false)
  // Moving the start ends this exception, so the same end is now refused. With the start at 1
  // December below, 31 December is in order again.
  state.start = '2026-01-05'
  await person.see('Not before 05-01-2026')
  state.start = '2025-12-01'
  await person.missAfterwards('Not before')
})

test('checks the whole number, removes its commas, and accepts an invalid number that was saved before', async () => {
  // Below the minimum of 0 that applies here, so -5 counts as saved before, whereas -6 is refused
  // as a new entry.
  const state = reactive<{ pay: string | number | null }>({ pay: -5 })
  const person = mount(NumberField, () => ({
    label: 'Pay',
    most: 1_000_000,
    rules: [(text: string) => text !== '13' || 'Not 13'],
    modelValue: state.pay,
    'onUpdate:modelValue': (pay: string) => (state.pay = pay),
  }))
  // Returns the value held, the text shown and the message, in this order.
  const typed = async (text: string) => {
    await person.fill('Pay', text)
    return [state.pay, await person.valueOf('Pay'), shownMessage()]
  }
  expect(await typed('5,00,000')).toEqual(['500000', '500000', ''])
  expect(await typed('1200.5.5')).toEqual(['1200.5.5', '1200.5.5', 'Enter a number, such as 1200.50'])
  expect(await typed('-6')).toEqual(['-6', '-6', 'Not less than 0'])
  expect(await typed('-5')).toEqual(['-5', '-5', ''])
  expect(await typed('10,00,001')).toEqual(['1000001', '1000001', 'Not more than 1000000'])
  // 13 passes the built-in checks, so the message shows that the host's own rules run too.
  expect(await typed('13')).toEqual(['13', '13', 'Not 13'])
  expect(await typed('')).toEqual(['', '', ''])
  state.pay = 7.5
  await settle()
  expect(await person.valueOf('Pay')).toBe('7.5')
})

test('shows a code as typed until the user leaves the field, but holds and checks it in capitals', async () => {
  const state = reactive({ code: 'old1' })
  const person = mount(ConvertedField, () => ({
    label: 'Code',
    convert: (text: string) => text.toUpperCase(),
    rules: [(code: string) => code === code.toUpperCase() || 'Use capitals'],
    modelValue: state.code,
    'onUpdate:modelValue': (code: string) => (state.code = code),
  }))
  const field = document.querySelector('input')!
  expect(field.value).toBe('old1')
  field.focus()
  field.value = 'new2'
  // Enter also fires "change", but the user stays in the field.
  for (const type of ['input', 'change']) field.dispatchEvent(new Event(type))
  await settle()
  // The rule accepts capitals only. No message means that it was given the converted "NEW2" and
  // not the "new2" on screen.
  expect([state.code, field.value, shownMessage()]).toEqual(['NEW2', 'new2', ''])
  field.blur()
  await settle()
  expect([await person.valueOf('Code'), shownMessage()]).toEqual(['NEW2', ''])
})

test('does not rewrite a number while it is typed, even if the host converts it', async () => {
  const state = reactive<{ minutes: number | null }>({ minutes: 5 })
  const person = mount(NumberField, () => ({
    label: 'Minutes',
    modelValue: state.minutes,
    'onUpdate:modelValue': (typed: string) => (state.minutes = readNumber(typed)),
  }))
  // The host holds a number, which cannot keep the final zero of "5.0". If the field showed that
  // number again, the user could never get to "5.05".
  for (const text of ['5.0', '5.05', '5.0.5']) {
    await person.fill('Minutes', text)
    expect(await person.valueOf('Minutes')).toBe(text)
  }
  expect(shownMessage()).toBe('Enter a number, such as 1200.50')
})

test('lets users of a touch screen change the sign of a number, unless it is read-only', async () => {
  // Stands in for every media query: it matches, and as an `EventTarget` it also accepts
  // listeners.
  const touch = Object.assign(new EventTarget(), { matches: true }) as MediaQueryList
  const screen = vi.spyOn(window, 'matchMedia').mockReturnValue(touch)
  afterThisTest(() => screen.mockRestore())
  const state = reactive({ degrees: '', readonly: false })
  const person = mount(NumberField, () => ({
    label: 'Degrees',
    negative: true,
    readonly: state.readonly || undefined,
    modelValue: state.degrees,
    'onUpdate:modelValue': (degrees: string) => (state.degrees = degrees),
  }))
  const offers = () => person.offers('Change the sign')
  document.querySelector('input')!.focus()
  await settle()
  // An empty field has no sign to change.
  expect(offers()).toBe(false)
  state.degrees = '18'
  // Two clicks lead there and back: 18 becomes -18, then 18 again.
  for (const degrees of ['-18', '18']) {
    await settle()
    await person.click('Change the sign')
    expect(state.degrees).toBe(degrees)
  }
  state.readonly = true
  await settle()
  expect(offers()).toBe(false)
})

test('a double-click on "Remove" removes one of two files with the same name', async () => {
  const file = { file_name: 'lift.pdf', content_binary: 'data:application/pdf;base64,YQ==' }
  // The same object twice, so neither the name nor the identity of an entry tells the two apart.
  const state = reactive({ files: [file, file] })
  mount(FilePick, () => ({
    modelValue: state.files,
    'onUpdate:modelValue': (files: (typeof file)[]) => (state.files = files),
  }))
  // `detail` is the click count, which is 2 for the second click of a double-click. By then the
  // list has rendered again, so that click lands on the button of the remaining file.
  for (const detail of [1, 2]) {
    document
      .querySelector('[title="Remove lift.pdf"]')!
      .dispatchEvent(new MouseEvent('click', { detail, bubbles: true }))
    await settle()
  }
  expect(state.files).toHaveLength(1)
})

test('accepts a short time, and completes it when the user leaves the field', async () => {
  const state = reactive<{ time: string | null }>({ time: '17:00:00' })
  const person = mount(TimeField, () => ({
    label: 'Start',
    modelValue: state.time,
    'onUpdate:modelValue': (time: string | null) => (state.time = time),
  }))
  expect(await person.valueOf('Start')).toBe('17:00')
  await person.fill('Start', '830')
  expect(state.time).toBe('08:30')
  expect(await person.valueOf('Start')).toBe('08:30')
  await person.fill('Start', '8:7')
  // The unreadable text replaces the 08:30 held before with null.
  expect(state.time).toBeNull()
  expect(person.reads('Please enter valid time')).toBe(true)
})

test('neither offers nor accepts a time before the minimum', async () => {
  const person = mount(TimeField, () => ({ label: 'End', min: '14:30:00' }))
  await person.fill('End', '9')
  expect(person.reads('Not before 14:30')).toBe(true)
  await person.fill('End', '1430')
  expect(person.reads('Not before')).toBe(false)
  await person.click('Choose a time')
  const hours = () => [...document.querySelectorAll('.v-time-picker-clock__item:not([class*="--disabled"])')]
  await expect.poll(() => hours()).toHaveLength(10)
  // 14 stays on offer although the minimum is 14:30, because the second half of that hour is
  // allowed.
  expect(
    hours()
      .map(({ textContent }) => Number(textContent))
      .sort((a, b) => a - b),
  ).toEqual([14, 15, 16, 17, 18, 19, 20, 21, 22, 23])
})

test.each([['  '], [null], [[]]])('counts %j as missing in a mandatory field', (value) => {
  expect(required('Enter a name')(value)).toBe('Enter a name')
})

test('Enter in a read-only field of a row goes to the next field, not to the first row', async () => {
  const rows = ['A', 'B'].map((name) => ({ name, unit: 'kg' }))
  const columns = ['unit', 'name'].map((value) => ({ value, text: value, kind: 'text' }))
  mount(RowList, () => ({ columns, blank: () => ({}), modelValue: rows }), {
    'field.unit': () => h('input', { readonly: true }),
  })
  await settle()
  // In document order: unit and name of A, then unit and name of B. Enter in B's read-only unit,
  // at index 2, must lead to B's name at index 3.
  const fields = [...document.querySelectorAll('input')]
  const enter = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true })
  fields[2]!.dispatchEvent(enter)
  expect(document.activeElement).toBe(fields[3])
})

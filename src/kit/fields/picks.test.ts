/*
 * Mounts pick lists in a page and drives them by focus, keys and clicks, then compares the model
 * value with what should have been chosen. State is held in reactive objects that the mounted
 * props read, so a choice flows back into its field as it would in a form. A list that is still
 * loading is a reactive object, which a test later completes with `Object.assign`, while paged
 * lists get their answers from promises that the test resolves. Most steps are followed by
 * `settle` or a poll, because choices are made asynchronously.
 */
import { expect, test, vi } from 'vitest'
import { defineComponent, h, reactive } from 'vue'
import { mount } from '../../../test/mount'
import { settle } from '../../../test/person'
import FilterBar from '../lists/FilterBar.vue'
import MultiPick from './MultiPick.vue'
import PagedPick from './PagedPick.vue'
import QuickAddPick from './QuickAddPick.vue'
import SinglePick from './SinglePick.vue'

/**
 * "st" is part of East and West but not of North, which the "Select All" test relies on. Tests
 * build new arrays from these rows instead of changing them.
 */
const regions = [
  { id: 1, name: 'East' },
  { id: 2, name: 'West' },
  { id: 3, name: 'North' },
]

/** Returns a list that has been loaded. */
const listed = (rows: unknown[]) => ({
  rows,
  count: rows.length,
  reading: false,
  failed: false,
  readAgain: vi.fn(),
})

/**
 * The ids are the places in the array, so Ravi is 1 and Asha is 3. "rav" is part of the first
 * three names, and the two spaces in the last one check that "asha rao" still finds it.
 */
const people = ['Aravind', 'Ravi', 'Ravindra', 'Asha  Rao'].map((name, id) => ({ id, name }))

/** Mounts a pick list for people, and returns its search field and what is chosen. */
function pickPeople(component: object, chosen: unknown, props: object = { items: people }) {
  // The function passed to `mount` reads this state, so each update is given back to the field as
  // its new `modelValue`. A test can therefore choose several times in a row.
  const state = reactive<{ chosen: unknown }>({ chosen })
  mount(component, () => ({
    label: 'Person',
    ...props,
    modelValue: state.chosen,
    'onUpdate:modelValue': (now: unknown) => (state.chosen = now),
  }))
  // Runs after `mount`, so that the last input in the page is the one of this field.
  return { state, ...searchField() }
}

/** Returns the field that was mounted last. */
function searchField() {
  // Looked up once and kept by the functions below. A test can thus mount a second field and still
  // read or drive the first.
  const input = [...document.querySelectorAll<HTMLInputElement>('input:not([type="hidden"])')].at(-1)!
  return {
    isOpen: () => input.getAttribute('aria-expanded') === 'true',
    async type(text: string) {
      // Replaces the whole text instead of adding to it. Setting `value` from a script fires no
      // event, so the field only learns of the text through the `input` event sent afterwards.
      input.focus()
      await settle()
      input.value = text
      input.dispatchEvent(new Event('input', { bubbles: true }))
      await settle()
    },
    async press(key: string) {
      // A key event sent by a script runs the listeners but not the browser's own action. Tab
      // therefore doesn't move the focus here, and tests call `leave` where the field must also
      // lose it.
      input.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }))
      await settle()
    },
    async leave() {
      input.blur()
      await settle()
    },
  }
}

test('a name that was typed in full is chosen with Tab, or when the user clicks elsewhere', async () => {
  const field = pickPeople(SinglePick, 0)
  await field.type('ravi')
  await field.press('Tab')
  expect(field.state.chosen).toBe(1)
  await field.leave()

  // Typed with one space, although the name has two.
  await field.type('asha rao')
  await field.leave()
  expect(field.state.chosen).toBe(3)
  // Three names contain "Rav" but none equals it, so leaving the field keeps the earlier choice,
  // 3.
  await field.type('Rav')
  await field.leave()
  expect(field.state.chosen).toBe(3)
})

test('a name is also found without the code before it, unless two people have it', async () => {
  // Without their codes, the first and third names are equal, so "Asha Rao" is ambiguous and
  // nothing is chosen. "vikram nair" fits one entry, with id 1.
  const items = ['E001 - Asha Rao', 'E002 - Vikram Nair', 'E003 - Asha Rao'].map((name, id) => ({ id, name }))
  const field = pickPeople(SinglePick, null, { items })
  await field.type('Asha Rao')
  await field.leave()
  expect(field.state.chosen).toBe(null)
  await field.type('vikram nair')
  await field.leave()
  expect(field.state.chosen).toBe(1)
})

test('the full name is chosen even if another entry has it behind a code', async () => {
  // The entry with the code comes first, so taking the first match would give 0. The expected 1
  // shows that an exact name has priority.
  const items = ['E003 - Asha Rao', 'Asha Rao'].map((name, id) => ({ id, name }))
  const field = pickPeople(SinglePick, null, { items })
  await field.type('Asha Rao')
  await field.leave()
  expect(field.state.chosen).toBe(1)
})

test('a name is found with any kind of apostrophe or dash', async () => {
  const items = ['Ana D’Souza', 'A – Z Lifts'].map((name, id) => ({ id, name }))
  const field = pickPeople(SinglePick, null, { items })
  // The list has a curly apostrophe and a long dash, while the typed texts have the plain ones.
  // Tab accepts a part of the name, whereas leaving the field below needs all of it.
  await field.type("d'sou")
  await field.press('Tab')
  expect(field.state.chosen).toBe(0)
  await field.type('a - z lifts')
  await field.leave()
  expect(field.state.chosen).toBe(1)
})

// Each row holds the component, the value before, the typed text, the key and the value after. An
// empty key means that the user just leaves the field. "rav" with Tab gives Ravi, not Aravind,
// although Aravind comes earlier: a name that starts with the text wins. "asha" without a key
// chooses nobody, because a part of a name isn't enough then.
test.each([
  ['the only name found', SinglePick, null, 'asha', 'Tab', 3],
  ['the full name', SinglePick, null, 'Ravi', 'Tab', 1],
  ['the first name found', SinglePick, null, 'rav', 'Tab', 1],
  ['the full name after a click elsewhere', SinglePick, null, 'ravi', '', 1],
  ['no one by a part of the name after a click elsewhere', SinglePick, null, 'asha', '', null],
  ['a further person', MultiPick, [0], 'asha', 'Tab', [0, 3]],
])('chooses %s once the list has been loaded', async (_, component, before, typed, key, after) => {
  // `reading` makes the search for the typed entry wait. The cast lets `count` become a number
  // once the rows arrive.
  const list = reactive({ ...listed([]), count: undefined as number | undefined, reading: true })
  const field = pickPeople(component, before, { items: list })
  await field.type(typed)
  if (key) await field.press(key)
  await field.leave()
  // Nothing may change while the list is being read, even though the user has already left the
  // field.
  expect(field.state.chosen).toEqual(before)
  // Writes through the reactive object, so that `reading` turning false wakes the waiting search,
  // which then finds the new rows.
  Object.assign(list, listed(people))
  await settle()
  expect(field.state.chosen).toEqual(after)
})

test('a field for several values reports a typed name that is only chosen after the user has left', async () => {
  const reported: unknown[] = []
  // Reads the value at the time of the event. The last report must contain 3 already, so the model
  // has to be updated before the event is sent.
  const onSettled = () => reported.push(field.state.chosen)
  const field = pickPeople(MultiPick, [0], { items: people, onSettled })
  await field.type('asha rao')
  await field.leave()
  expect(reported.at(-1)).toEqual([0, 3])
})

test.each([
  ['has been loaded', listed(people), 1],
  ['could not be loaded', { reading: false, failed: true }, null],
])('applies a filter with a typed name once the list %s', async (_, loaded, chosen) => {
  const list = reactive({ ...listed([]), count: undefined as number | undefined, reading: true })
  const state = reactive({ chosen: null as unknown })
  // Returns the value that is chosen when the filter is applied, so that the mock's results show
  // whether the typed name was chosen before that.
  const apply = vi.fn(() => state.chosen)
  const person = mount(FilterBar, () => ({ onApply: apply }), {
    default: () =>
      h(SinglePick, {
        label: 'Person',
        items: list,
        modelValue: state.chosen,
        'onUpdate:modelValue': (now: unknown) => (state.chosen = now),
      }),
  })
  const field = searchField()
  await field.type('Ravi')
  await field.leave()
  await person.click('Apply')
  expect(apply).not.toHaveBeenCalled()
  Object.assign(list, loaded)
  // The array must also match in length, so the one click may apply the filter just once. If
  // loading fails, the filter is still applied, with the value left at null.
  await expect.poll(() => apply.mock.results).toMatchObject([{ value: chosen }])
})

test('Enter ticks an entry below headings only if it is the only one found', async () => {
  const items = people.map((one) => ({ ...one, team: 'Lifts' }))
  const field = pickPeople(MultiPick, [], { items, groupBy: 'team' })
  // "rav" finds three people, so Enter has no single entry to tick. "ash" finds one.
  await field.type('rav')
  await field.press('Enter')
  expect(field.state.chosen).toEqual([])
  await field.type('ash')
  await field.press('Enter')
  expect(field.state.chosen).toEqual([3])
})

test('Backspace only edits the search text, even if many values are chosen', async () => {
  const many = Array.from({ length: 600 }, (_, id) => ({ id, name: `Tower ${id}.` }))
  const field = pickPeople(
    MultiPick,
    many.slice(0, 550).map(({ id }) => id),
    { items: many },
  )
  // An empty text just focuses the field and leaves the search empty, where Backspace has no
  // letter to remove. All 550 values must survive both presses.
  await field.type('')
  await field.press('Backspace')
  await field.press('Backspace')
  expect(field.state.chosen).toHaveLength(550)
  // Tower 577 lies outside the chosen ids 0 to 549, so Enter adds a value instead of removing one.
  await field.type('Tower 577.')
  await field.press('Enter')
  expect(field.state.chosen).toHaveLength(551)
  expect(field.state.chosen).toContain(577)
})

test('a long list from the server is sorted by name, with the chosen entries first', async () => {
  // 40 entries exceed `LONG`, and `listed` provides `readAgain`, so the list is sorted. Names run
  // against the ids: id 0 is Person 40 and id 39 is Person 1. Person 2 must follow Person 1, where
  // a plain comparison of texts would put Person 10.
  const names = Array.from({ length: 40 }, (_, id) => ({ id, name: `Person ${40 - id}` }))
  const options = () => [...document.querySelectorAll('[role="option"]')].map((one) => one.textContent)
  const person = mount(MultiPick, () => ({ label: 'Person', items: listed(names), modelValue: [0] }))
  await person.click('Person')
  await expect.poll(() => options().slice(0, 3)).toEqual(['Person 40', 'Person 1', 'Person 2'])
})

test('"Select All" covers the whole list, or only what a search has found', async () => {
  // The ids are strings here but numbers in `regions`. They must still find their entries, and
  // come back as numbers after the next choice.
  const state = reactive<{ chosen: unknown[] }>({ chosen: ['3', '1'] })
  const person = mount(MultiPick, () => ({
    label: 'Region',
    items: regions,
    modelValue: state.chosen,
    'onUpdate:modelValue': (chosen: unknown[]) => (state.chosen = chosen),
  }))
  expect(person.text()).toContain('North (+1 others)')

  const input = document.querySelector<HTMLInputElement>('input:not([type="hidden"])')!
  input.focus()
  await settle()
  input.value = 'st'
  input.dispatchEvent(new Event('input', { bubbles: true }))
  await person.click('Select All (2 found)')
  // The two regions found are added to North, and the result follows the order of the list.
  // Clicking again removes just those two, which leaves 3.
  expect(state.chosen).toEqual([1, 2, 3])
  await person.click('Select All (2 found)')
  expect(state.chosen).toEqual([3])

  state.chosen = [3, 1]
  await person.choose('Region', 'West')
  // A single choice is added at the end, so the order 3, 1 stays. "Select All" then clears the
  // full selection, and a second use fills it in list order.
  expect(state.chosen).toEqual([3, 1, 2])
  await person.choose('Region', 'Select All')
  expect(state.chosen).toEqual([])
  await person.choose('Region', 'Select All')
  expect(state.chosen).toEqual([1, 2, 3])
})

test('clears a single value when very many are selected', async () => {
  // The dot ends each name, so "Tower 1." isn't also a part of "Tower 10.".
  const items = Array.from({ length: 600 }, (_, id) => ({ id, name: `Tower ${id}.` }))
  const state = reactive<{ chosen: unknown[] }>({ chosen: [] })
  const person = mount(MultiPick, () => ({
    label: 'Tower',
    items,
    modelValue: state.chosen,
    'onUpdate:modelValue': (chosen: unknown[]) => (state.chosen = chosen),
  }))
  await person.choose('Tower', 'Select All')
  expect(state.chosen).toHaveLength(600)
  expect(person.text()).toContain('Tower 0. (+599 others)')
  await person.choose('Tower', 'Tower 1.')
  expect(state.chosen).toHaveLength(599)
  expect(state.chosen).not.toContain(1)
})

test.each([
  ['is named by its record', { former: [{ id: 9, name: 'Old town' }] }, 'Old town'],
  ['no longer has a name', {}, 'No longer in use'],
])('keeps a chosen entry that has left the list and %s', async (_, props, text) => {
  // Id 9 isn't in `regions`. It is a string, while the record in `former` has a number, so the
  // name is only found if ids are compared as text.
  const state = reactive({ one: '9' as unknown, several: ['9', '2'] as unknown[] })
  const person = mount(
    {
      setup: () => () => [
        h(SinglePick, {
          label: 'Region',
          items: listed(regions),
          ...props,
          modelValue: state.one,
          'onUpdate:modelValue': (chosen: unknown) => (state.one = chosen),
        }),
        h(MultiPick, {
          label: 'Regions',
          items: listed(regions),
          ...props,
          modelValue: state.several,
          'onUpdate:modelValue': (chosen: unknown[] | null) => (state.several = chosen ?? []),
        }),
      ],
    },
    () => ({}),
  )
  expect(await person.valueOf('Region')).toBe(text)
  await person.see(`${text} (+1 others)`)

  await person.choose('Region', 'East')
  expect(state.one).toBe(1)
  await person.choose('Regions', 'East')
  // Compared as numbers because the types differ between the cases: a value without a record stays
  // "9", while one with a record takes that record's number.
  expect(state.several.map(Number)).toEqual([9, 2, 1])
  await person.choose('Regions', text)
  expect(state.several).toEqual([2, 1])
})

test('says that its entries could not be loaded, and retries when it is opened', async () => {
  // Without a `count`, the list has not been loaded yet, and `failed` decides which text replaces
  // the missing name.
  const list = reactive({ ...listed([]), count: undefined as number | undefined, failed: true })
  list.readAgain = vi.fn()
  const person = mount(SinglePick, () => ({ label: 'Region', items: list, modelValue: 2 }))
  expect(await person.valueOf('Region')).toBe('Could not be loaded')

  await person.click('Region')
  await person.see('The list could not be loaded')
  // Opening the list retries once by itself, and clicking the message retries again.
  expect(list.readAgain).toHaveBeenCalledTimes(1)
  await person.click('The list could not be loaded')
  expect(list.readAgain).toHaveBeenCalledTimes(2)

  Object.assign(list, listed(regions))
  await person.see('North')
  expect(await person.valueOf('Region')).toBe('West')
  expect(person.reads('could not be loaded')).toBe(false)

  // The list no longer contains the chosen entry.
  Object.assign(list, listed([]))
  await settle()
  // The list is now loaded but empty. The field remembers the entry it knew while the value stays
  // chosen, so it shows West and not "No longer in use".
  expect(await person.valueOf('Region')).toBe('West')
})

test('says how to add the first entry, but not if only a search finds nothing', async () => {
  const empty = 'Add it under "Regions"'
  const state = reactive({ items: [] as object[] })
  const person = mount(SinglePick, () => ({ label: 'Region', items: state.items, empty }))
  await person.click('Region')
  await person.see(empty)

  // With rows present, the hint must not return when a search for "South" finds none of them.
  state.items = regions
  await person.see('North')
  await person.fill('Region', 'South')
  await person.missAfterwards('North')
  expect(person.reads(empty)).toBe(false)
})

const RegionForm = defineComponent({
  emits: ['savedReg', 'closeregion'],
  setup: (_, { emit }) => {
    // Reports the id of the new record first and closes afterwards. The name input has no model,
    // so its text lasts just as long as its element.
    const save = () => {
      emit('savedReg', 4)
      emit('closeregion')
    }
    return () => [
      h('input', { 'aria-label': 'Name' }),
      h('button', { onClick: save }, 'Save'),
      h('button', { onClick: () => emit('closeregion') }, 'Back'),
    ]
  },
})

test.each([
  [false, 2, 4, false],
  [true, [2], [2, 4], true],
])(
  'chooses the record that was added with the plus button (several values: %s)',
  async (multiple, before, after, staysFilled) => {
    const state = reactive({ chosen: before as unknown, items: listed(regions) })
    // Adds South at every call, and through the reactive state, so that the field sees the new
    // rows.
    const readAgain = vi.fn(async () => void (state.items.rows = [...regions, { id: 4, name: 'South' }]))
    state.items.readAgain = readAgain
    const person = mount(QuickAddPick, () => ({
      label: 'Region',
      adds: 'Region',
      items: state.items,
      form: Object.assign(RegionForm, { staysFilled }),
      savedEvent: 'savedReg',
      closeEvent: 'closeregion',
      multiple,
      modelValue: state.chosen,
      'onUpdate:modelValue': (chosen: unknown) => (state.chosen = chosen),
    }))

    await person.click('Add Region')
    await person.fill('Name', 'Sou')
    await person.click('Back')
    // Going back also reads the list again, so South is already in it. It still isn't chosen,
    // because no saved event was sent.
    expect(readAgain).toHaveBeenCalledTimes(1)
    expect(state.chosen).toEqual(before)

    // Waits until the dialog has closed before opening it again. "Sou" is then still there only if
    // the form stays filled.
    await expect.poll(() => document.querySelector('.v-overlay--active')).toBeNull()
    await person.click('Add Region')
    expect(await person.valueOf('Name')).toBe(staysFilled ? 'Sou' : '')
    await person.click('Save')
    expect(readAgain).toHaveBeenCalledTimes(2)
    expect(state.chosen).toEqual(after)
  },
)

test('Tab chooses the first record of a paged list, even if the server has not found it yet', async () => {
  // Holds the `resolve` of the latest search, so the test decides when the server answers. An
  // empty text is answered at once.
  let answer = (_: object[]) => {}
  const ask = (text: string) =>
    text ? new Promise((resolve) => (answer = resolve)) : Promise.resolve(regions)
  const field = pickPeople(PagedPick, regions[1], { ask })
  const searched = () => new Promise((resolve) => setTimeout(resolve, 300))
  await field.type('North')
  await searched()
  // "Far North" comes first, but Tab must take the record whose full name was typed.
  answer([{ id: 5, name: 'Far North' }, regions[2]!])
  await settle()
  await field.press('Tab')
  expect(field.state.chosen).toEqual(regions[2])

  await field.leave()
  // No pause here: Tab and leaving both come before the answer, so the old record stays until East
  // arrives.
  await field.type('eas')
  await field.press('Tab')
  await field.leave()
  expect(field.state.chosen).toEqual(regions[2])
  answer(regions.slice(0, 1))
  await settle()
  expect(field.state.chosen).toEqual(regions[0])

  await field.type('west')
  await field.leave()
  answer(regions.slice(1, 2))
  await settle()
  expect(field.state.chosen).toEqual(regions[1])
})

test('does not search a paged list for the name of the record that was just chosen', async () => {
  const state = reactive<{ chosen: unknown }>({ chosen: null })
  // Answers any text with all regions, so an unwanted search would show only in the recorded
  // calls.
  const ask = vi.fn((_text: string, _page: number) => Promise.resolve(regions))
  const person = mount(PagedPick, () => ({
    label: 'Region',
    ask,
    modelValue: state.chosen,
    'onUpdate:modelValue': (chosen: unknown) => (state.chosen = chosen),
  }))
  await person.choose('Region', 'West')
  // Longer than the pause after which the field searches.
  await new Promise((resolve) => setTimeout(resolve, 300))
  expect(state.chosen).toEqual(regions[1])
  expect(ask.mock.calls.map(([text]) => text)).not.toContain('West')
})

// A paged list holds the record itself as its value, the others hold ids. Its `ask` stays pending,
// so no answer can affect the result.
test.each([
  ['one value', SinglePick, { items: people }, 1],
  ['several values', MultiPick, { items: people }, [1]],
  ['a paged list', PagedPick, { ask: () => new Promise(() => {}) }, people[1]],
])('no key opens a read-only field for %s', async (_, component, props, chosen) => {
  const field = pickPeople(component, chosen, { ...props, readonly: true })
  for (const key of ['ArrowDown', 'ArrowUp', ' ', 'Enter']) await field.press(key)
  expect(field.isOpen()).toBe(false)
  expect(field.state.chosen).toEqual(chosen)
})

test('a name that waits for an earlier field does not replace what the user has chosen since', async () => {
  const late = reactive({ ...listed([]), reading: true })
  const earlier = pickPeople(SinglePick, null, { items: late })
  await earlier.type('Ravi')
  await earlier.leave()

  const field = pickPeople(SinglePick, null)
  // Left while the first field still waits for its list. Asha is then chosen with Enter, before
  // the name typed earlier could be settled.
  await field.type('Ravi')
  await field.leave()
  await field.type('Asha')
  await field.press('Enter')
  expect(field.state.chosen).toBe(3)
  await field.leave()
  Object.assign(late, listed(people))
  await expect.poll(() => earlier.state.chosen).toBe(1)
  // Gives a late choice of Ravi time to arrive. Without this, the last check could pass too early.
  await settle()
  expect(field.state.chosen).toBe(3)
})

test('a record that is found after Enter does not open the closed list', async () => {
  // Answers after 20 milliseconds, so that the record arrives after Enter has been handled.
  const ask = (text: string) =>
    new Promise((resolve) => setTimeout(resolve, 20, text ? regions.slice(0, 1) : regions))
  const field = pickPeople(PagedPick, null, { ask })
  await field.type('East')
  await field.press('Enter')
  await expect.poll(() => field.state.chosen).toEqual(regions[0])
  await settle()
  expect(field.isOpen()).toBe(false)
})

test('a paged list drops its records when their owner changes, and loads those of the new one', async () => {
  const ask = vi.fn((text: string): Promise<object[]> => Promise.resolve(text ? [] : regions.slice(0, 1)))
  // `pickPeople` spreads these props inside the render function, so a new `owner` reaches the
  // mounted field.
  const props = reactive({ ask, owner: 1 })
  const field = pickPeople(PagedPick, null, props)
  await field.type('Nowhere')
  await expect.poll(() => ask.mock.lastCall?.[0]).toBe('Nowhere')
  await field.leave()

  let answer = (_: object[]) => {}
  // Requests now stay open until the test answers, and `answer` belongs to the latest one.
  ask.mockImplementation(() => new Promise((resolve) => (answer = resolve)))
  props.owner = 2
  await expect.poll(() => ask.mock.lastCall?.[0]).toBe('')
  await field.type('Wes')
  await field.press('Tab')
  await field.leave()
  // The new owner's records are still missing, so the typed "Wes" has to wait. It is chosen once
  // West arrives.
  expect(field.state.chosen).toBeNull()
  answer(regions.slice(1, 2))
  await expect.poll(() => field.state.chosen).toEqual(regions[1])
})

/*
 * Uses the fields of a test page as people do, with a mouse and a keyboard, and compares what the
 * page then holds. Build, browser and page are made once and shared by all cases, so each case
 * calls `reset` before its deeds, carries them out with `act` and polls `held` or `opened` until
 * the result fits. Two tables cover what fields hold after clicks and keys, and the last tests
 * cover lists that must not hide their fields.
 */
import type { Browser } from 'playwright-core'
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest'
import { launchBrowser } from './browser'
import { click, doubleClick, drag, openHandsPage, serveHandsPage, tapSoon, type Deed } from './hands/hands'

let browser: Browser
let served: Awaited<ReturnType<typeof serveHandsPage>>
let hands: Awaited<ReturnType<typeof openHandsPage>>
// The build and the browser do not need each other, so both start at once. The page needs both.
beforeAll(async () => {
  ;[browser, served] = await Promise.all([launchBrowser(), serveHandsPage()])
  hands = await openHandsPage(browser, served.url)
})
// If the setup failed, these may still be undefined. The `?.` keeps a second error from following
// the first.
afterAll(async () => {
  await browser?.close()
  await served?.close()
})

/** On a busy machine, a menu may open later than a quick user expects. Real faults happen each time. */
const RETRIED = { retry: 2 }

/** Where users click into a field: near its edges, and in the middle. */
const POINTS = [0.05, 0.5, 0.9]
/**
 * Makes three cases out of one, because a click must work wherever it lands. With 'Number' and
 * '2124', the clicks go to 5%, 50% and 90% of the width, and each case must end with just '2124'
 * in the field.
 */
const anywhere = (field: string, deeds: Deed[], held: object) =>
  POINTS.map((at): [string, Deed[], object] => [field, [click(at), ...deeds], held])

/** Copies a text from the notes into the field. */
const copied = (text: string): Deed[] => [
  click(0.5, 'Notes'),
  'Control+a',
  text,
  'Control+a',
  'Control+c',
  click(0.5),
  'Control+v',
  'Tab',
]

/** A click outside of an open menu. */
const ELSEWHERE = click(0.5, 'Bank, Tax')

// Each row names a field, what the user does and what the page must hold afterwards. A string that
// names a key, such as 'Tab' or 'Control+a', is pressed, and other strings are typed. The expected
// object names only what matters: other fields are not compared, but lists must agree in length.
// So `lines: [{ amount: '50' }, {}]` asks for two lines and leaves the second open, and `done: []`
// asks that nothing was saved, searched or deleted.
test.each([
  ...anywhere('Number', ['2124'], { number: '2124' }),
  ...anywhere('Date', ['31/12/26', 'Tab'], { date: '2026-12-31' }),
  ...anywhere('Time', ['1430', 'Tab'], { time: '14:30' }),
  ...anywhere('Password', ['new'], { password: 'new' }),
  ...anywhere('One', ['goa', 'Tab'], { one: 3 }),
  ...anywhere('Searched', ['goa', 'Tab'], { searched: { id: 3 } }),
  ['Bank, Amount', [click(0.05), '2124', 'Enter', '50'], { lines: [{ amount: '2124' }, { amount: '50' }] }],
  ['Bank, Amount', [click(0.5), '21', 'Enter', click(0.5), '50'], { lines: [{ amount: '50' }, {}] }],
  ['Bank, Amount', [click(0.5), 'Tab', click(0.9, 'Bank, Tax'), '2124'], { lines: [{ tax: '2124' }, {}] }],
  ...anywhere('Mobile', ['9876543210'], { mobile: '9876543210' }),
  ['Text', [click(0.9), ' 2'], { text: 'Green tea 2' }],
  ['Text', [doubleClick(0.05), 'Black'], { text: 'Black tea' }],
  ['Text', [click(0.5), 'Control+a', '12 50', click(0.5, 'Notes'), click(0.1), '7'], { text: '7' }],
  // A hand that shakes does not mark a part.
  ['Date', [drag(0.1, 8), '31/12/26', 'Tab'], { date: '2026-12-31' }],
  ['Password', [drag(0, 33), 'c', 'Tab'], { password: expect.stringMatching(/^c.*one$/) }],
  ['Yearly', [click(0.5), 'ArrowDown', 'ArrowRight', 'Enter'], { yearly: '02-04' }],
  ['Password', [click(0.5), 'wrong', 'Enter', click(0.5), 'new'], { password: 'new' }],
  ['End', [click(0.5), click(0.5, '14'), 'Escape'], { end: '14:00' }],
  ['End', [click(0.5), doubleClick(0.5, '16'), 'Escape'], { end: '16:00' }],
  ['Time', [click(0.5), '0959', 'ArrowDown', 'Tab', 'Tab', 'ArrowUp', 'Escape'], { time: '10:59' }],
  ['Code', [click(0.5), { word: 'ab1' }, 'Enter'], { code: 'AB1', done: ['saved'] }],
  ['Date', [click(0.05), click(0.5), 'Backspace', '7', 'Tab'], { date: '2027-12-24' }],
  [
    'Date',
    [
      click(0.5),
      doubleClick(0.5, 'Dec, Select month'),
      click(0.5, 'November'),
      click(0.5, 'Wednesday, November 11, 2026'),
    ],
    { date: '2026-11-11' },
  ],
  ['Date', [click(0.5), 'Enter'], { done: [] }],
  ['Date', [click(0.5), '31122026', 'Enter'], { date: '2026-12-31', done: ['saved'] }],
  ['Date', [click(0.5), '31/13/26', click(0.5, 'Save'), '31/12/26', 'Tab'], { date: '2026-12-31', done: [] }],
  ['One', [click(0.5), 'Sun', 'ArrowDown', 'd', 'Enter'], { one: 5 }],
  ['One', [click(0.5), 'Sun', 'Enter', 'goa', 'Tab'], { one: 3 }],
  ['One', [click(0.5), { word: 'goa' }, 'Enter'], { one: 3 }],
  ['One', [click(0.5), 'Sun', 'Enter', click(0.1), 'goa', 'Tab'], { one: 3 }],
  ['One', [click(0.5), doubleClick(0.5, 'Goa'), 'ag', 'Tab'], { one: 1 }],
  ['One', [click(0.5), 'sunam', click(0.5, 'Text')], { one: 4 }],
  ['Searched', [click(0.5), 'sunam', click(0.5, 'Text')], { searched: { id: 4 } }],
  ['Searched', [click(0.5), 'goa ', 'Tab'], { searched: { id: 3 } }],
  ['Several', [click(0.5), 'sunam', click(0.5, 'Text')], { several: [1, 4] }],
  ['Several', [doubleClick(0.5), 'sun', 'ArrowDown', 'Enter', 'Escape'], { several: [1, 4] }],
  [
    'Several',
    [click(0.5), 'sun', click(0.5, 'Select All (2 found)'), ELSEWHERE, click(0.5), 'goa', 'Enter'],
    { several: [1, 4, 5, 3] },
  ],
  [
    'Several',
    [click(0.5), 'sun', 'ArrowUp', 'Enter', 'Tab', 'goa', 'Tab'],
    { several: [1, 4, 5], searched: { id: 3 } },
  ],
  [
    'Email',
    [click(0.5, 'Notes'), 'Control+a', ' priya.s@x.co', 'Control+a', 'Control+c', click(0.5), 'Control+v'],
    { email: 'priya.s@x.co' },
  ],
  ['Mobile', copied('\u202A98100\u00A012001\u202C'), { mobile: '98100 12001' }],
  ['Date', copied('\u200E31/12/2026'), { date: '2026-12-31' }],
  // This field holds at most twelve characters.
  ['Email', copied('neha . s @ x.co'), { email: 'neha.s@x.co' }],
  ['Email', [click(0.5), ' neha@x.co ', 'Enter'], { email: 'neha@x.co', done: ['saved'] }],
  ['Phone', [click(0.5), '98 7654 3210', 'Tab'], { phone: '9876543210' }],
  [
    'Count',
    [click(0.5, 'Add'), click(0.5), '7', 'Tab', 'Chain', 'Enter', '2'],
    {
      rows: [
        { item: 'Rope', count: '7' },
        { item: 'Chain', count: '2' },
      ],
      done: [],
    },
  ],
  ['Add', [click(0.5), 'Chain', doubleClick(0.5, 'Remove Row 1')], { rows: [{ item: 'Chain' }] }],
  // The message appears above the button that is being pressed.
  ['Start', [click(0.5), '31/12', click(0.5, 'Next')], { done: ['next'] }],
  ['Start', [click(0.5), '31/12/26', click(0.5, 'Next')], { date: '2026-12-31', done: ['next'] }],
  ['Filter City', [click(0.5), 'Goa', 'Enter', 'Enter'], { filter: [3], done: ['searched 3'] }],
  [
    'Filter City',
    [click(0.5), 'ArrowDown', 'Escape', 'Goa', 'Enter', 'Enter'],
    { filter: [3], done: ['searched 3'] },
  ],
  [
    'Filter City',
    [click(0.5), 'ArrowDown', 'ArrowDown', 'ArrowUp', 'Goa', 'Enter', 'Enter'],
    { filter: [3], done: ['searched 3'] },
  ],
  ['Filter City', [click(0.5), 'Goa', 'Enter', ELSEWHERE, ELSEWHERE], { filter: [3], done: ['searched 3'] }],
  ['Filter City', [click(0.5), 'Goa', 'Enter', 'Escape', 'Escape'], { filter: [], done: [] }],
  ['Columns', [doubleClick(0.5), click(0.5, 'State'), 'Enter'], { columns: ['name'] }],
  ['Columns', [click(0.5), doubleClick(0.5, 'State'), ELSEWHERE], { columns: ['name'] }],
  ['Columns', [click(0.5), click(0.5, 'State'), tapSoon('Show')], { columns: ['name'] }],
  ['Columns', [click(0.5), click(0.5, 'State'), 'Escape'], { columns: ['name', 'state'] }],
  [
    'Choose a size',
    [click(0.5), click(0.5, 'Size'), click(0.5, 'Large'), 'Tab', 'Tall'],
    { size: 'Large', text: 'Tall' },
  ],
  [
    'Choose a size',
    [click(0.5), click(0.5, 'Size'), 'Escape', 'Lar', 'Enter', click(0.9, 'Reason'), ' 2'],
    { size: 'Large', text: 'Green tea 2' },
  ],
  ['Choose a size', [click(0.5), click(0.5, 'Size'), 'extra l', 'Enter'], { size: 'Extra large' }],
  ['Delete 1', [doubleClick(0.5)], { done: [] }],
  ['Delete 1', [click(0.5), 'Enter'], { done: ['deleted'] }],
] satisfies [string, Deed[], object][])('%s: %j', RETRIED, async (field, deeds, held) => {
  // The page outlives the case, and a failed case runs up to twice more. Starting afresh keeps
  // values, open lists and dialogs of an earlier run out of this one.
  await hands.reset()
  // For ['21', 'Enter', click, '50'] in 'Bank, Amount', 21 goes into the first line, Enter leads
  // on, and the click back marks the 21, so that 50 replaces it. In 'Text', a click keeps the text
  // instead: ' 2' at the right end makes 'Green tea 2'. A double-click at the left marks one word,
  // so 'Black' makes 'Black tea'.
  await hands.act(field, deeds)
  // Asks again until the result fits, since the page may change a little after the last key. The
  // order in a list counts: in 'Several', `[1, 4, 5, 3]` is the 1 held from the start, the two
  // found by 'sun', and then Goa.
  await expect.poll(() => hands.held()).toMatchObject(held)
})

/** Keeps Enter from counting as held or repeated by mistake. */
const PAUSE: Deed = { held: 'Shift' }

/** Typists look at their papers, not at the screen. The text typed after a key shows where the focus is. */
test.each([
  ['One', [click(0.5), 'a', 'ArrowDown', 'ArrowDown', 'Tab', 'goa', 'Tab'], { one: 3, several: [1, 3] }],
  ['One', [click(0.5), 'Escape', 'ArrowDown', 'ArrowDown', 'Tab', 'goa', 'Tab'], { one: 2, several: [1, 3] }],
  ['One', [click(0.5), 'Escape', 'Alt+ArrowDown', 'Tab', 'goa', 'Tab'], { one: 1, several: [1, 3] }],
  [
    'One',
    [click(0.5), 'sun', 'ArrowDown', 'ArrowDown', 'Space', 'Tab', 'goa', 'Tab'],
    { one: 5, several: [1, 3] },
  ],
  ['One', [click(0.5), 'ag', 'Enter', 'ArrowDown', 'ArrowDown', 'Enter'], { one: 2 }],
  ['Several', [click(0.5), 'ag', 'ArrowDown', 'Enter', 'goa', 'Enter'], { several: [1, 3] }],
  ['Several', [click(0.5), 'zed', 'Enter', 'goa', 'Enter'], { several: [1, 3] }],
  [
    'One',
    [click(0.5), 'Tab', 'ArrowDown', 'ArrowUp', 'Space', 'Tab', 'goa', 'Tab'],
    { several: [1, 2, 3, 4, 5], searched: { id: 3 } },
  ],
  [
    'Several',
    [click(0.5), 'ArrowDown', 'ArrowDown', 'Enter', 'Tab', 'goa', 'Tab'],
    { several: [1, 2], searched: { id: 3 } },
  ],
  [
    'Late',
    [click(0.5), 'su', 'Enter', 'Tab', 'goa', 'Tab', 'sunam', 'Tab'],
    { late: 4, lateSeveral: [1, 3], distant: { id: 4 } },
  ],
  ['Distant', [click(0.5), 'su', 'ArrowDown', 'ArrowDown', 'Enter'], { distant: { id: 5 } }],
  [
    'Searched',
    [click(0.5), 'goa', 'Tab', 'Shift+Tab', 'Goa', { held: 'Shift' }, 'Tab'],
    { searched: { id: 3 } },
  ],
  ['Home', [click(0.5), 'go', 'F2', 'Enter'], { one: 3, done: ['new home'] }],
  [
    'Distant',
    [click(0.5), { held: 'Shift' }, 'goa', 'ArrowDown', 'Enter', 'Tab', 'a@x.co'],
    { distant: { id: 3 }, email: 'a@x.co' },
  ],
  [
    'Choose a size',
    [click(0.5), 'goa', 'Tab', 'ArrowDown', 'ArrowDown', 'Tab', 'Tall'],
    { size: 'Medium', one: 3, text: 'Tall' },
  ],
  ['Choose a size', [click(0.5), 'goa', 'Tab', 'lrage', 'Tab', 'Tall'], { size: 'Large', text: 'Tall' }],
  [
    'Choose a size',
    [click(0.5), click(0.5, 'Size'), 'ArrowDown', click(0.9, 'Bank, Tax'), 'Tab', 'Tall'],
    { text: 'Tall' },
  ],
  ['Choose a size', [click(0.5), 'goa', 'Tab', 'extra k', 'Backspace', 'l', 'Tab'], { size: 'Extra large' }],
  ['Choose a size', [click(0.5), 'goa', 'Tab', 'ee', 'Tab'], { size: 'Extra large' }],
  ['Choose a size', [click(0.5), click(0.5, 'Size'), 'me', 'ArrowDown', 'Enter'], { size: 'Medium' }],
  [
    'Choose a size',
    [click(0.5), { held: 'Shift' }, 'ArrowDown', 'ArrowDown', 'Escape', 'Tab', 'Lar', 'Tab', 'Tall'],
    { size: 'Large', text: 'Tall' },
  ],
  [
    'Bank, Amount',
    [click(0.5), '1', 'Tab', '2', 'Tab', '3', 'Shift+Tab', 'Shift+Tab', '4'],
    { lines: [{ amount: '4', tax: '2' }, { amount: '3' }] },
  ],
  ['Below', [click(0.5), 'Tab', '7'], { lines: [{ amount: '7' }, {}] }],
  ['Bank, Tax', [click(0.5), 'F2', 'Enter', 'Escape', '7'], { lines: [{ name: 'Bank', tax: '7' }, {}] }],
  [
    'Bank, Amount',
    [click(0.5), '12', 'F2', 'Enter', 'Escape', '7'],
    { lines: [{ amount: '7' }, { amount: '12' }] },
  ],
  [
    'Item',
    [click(0.5), 'Control+a', 'Beam', 'Tab', '5', 'Tab', 'Enter', 'Chain'],
    { rows: [{ item: 'Beam', count: '5' }, { item: 'Chain' }] },
  ],
  [
    'Item',
    [click(0.5), 'Control+a', 'Beam', 'Enter', '5', 'Enter', 'Enter', 'Chain'],
    { rows: [{ item: 'Beam', count: '5' }, { item: 'Chain' }], done: [] },
  ],
  // "Stay" has the focus, so Enter presses it.
  ['Work of', [click(0.5), 'goa', 'Tab', 'Enter'], { done: ['stayed'] }],
  ['Work of', [click(0.5), 'Escape', 'ArrowDown', 'ArrowDown', 'Tab', 'Enter'], { done: ['stayed'] }],
  ['Next', [click(0.5), 'new delhi', 'Enter'], { done: ['next'] }],
  ['Next', [click(0.5), { held: 'Space' }, 'Enter'], { done: ['next', 'next', 'next'] }],
  ['Delete 1', [click(0.5), 'Escape', { held: 'Enter' }], { done: [] }],
  // Confirms, closes the message, and is back at the button.
  [
    'Delete 1',
    [click(0.5), 'Enter', PAUSE, 'Enter', PAUSE, 'Enter', PAUSE, 'Enter'],
    { done: ['deleted', 'deleted'] },
  ],
  ['Number', [click(0.5), '1200,5'], { number: '1200,5' }],
  [
    'Text',
    [click(0.5), 'Tab', '2124', 'Shift+Tab', 'Tab', click(0.5, 'Next'), click(0.05, 'Number'), '50'],
    { number: '50' },
  ],
] satisfies [string, Deed[], object][])('%s, by keyboard: %j', RETRIED, async (field, deeds, held) => {
  // What is typed next proves where the focus is. In the first case, the arrows reach Goa, Tab
  // takes it as `one: 3` and moves on, and the second 'goa' lands in 'Several', which turns from
  // [1] into [1, 3].
  await hands.reset()
  // In 'Bank, Amount', 1 and 2 fill the first line, Tab leads to the second for the 3, and two
  // Shift+Tabs lead back, where 4 replaces 1. A held key is sent ten times within half a second.
  // On 'Next', held Space counts as one press, which with the click and Enter makes 'next' three
  // times. On 'Delete 1', held Enter must delete nothing, while four single presses with pauses
  // delete twice.
  await hands.act(field, deeds)
  await expect.poll(() => hands.held()).toMatchObject(held)
})

test('an open list follows its field when a message appears above', RETRIED, async () => {
  await hands.reset()
  // Month 13 is not a date, so the click that leaves 'Start' brings up its message while it opens
  // the list of 'Below'.
  await hands.act('Start', [click(0.5), '31/13/26', click(0.5, 'Below')])
  // The list is only covered once the message has pushed its field down.
  await expect.poll(() => hands.page.locator('.v-messages__message').isVisible()).toBe(true)
  // A list that stayed behind could still look clear while the message grows, so the check reads
  // the places after they have settled.
  await new Promise((resolve) => setTimeout(resolve, 300))
  // There is one entry for each open list, so exactly one must be open, fully in view and clear of
  // the field.
  await expect.poll(() => hands.opened('Below')).toEqual(['clear'])
})

const WIDE = { width: 1366, height: 650 }
const LOW = { width: 390, height: 400 }

test.each([
  ['One', WIDE],
  ['One', LOW],
  ['Several', WIDE],
  ['Several', LOW],
  ['Searched', WIDE],
  ['Searched', LOW],
  ['Date', WIDE],
  ['Time', WIDE],
])('what opens at the field "%s" does not cover it at %o', RETRIED, async (field, size) => {
  await hands.page.setViewportSize(size)
  // The size belongs to the shared page, so it is put back even when the case fails.
  onTestFinished(() => hands.page.setViewportSize(WIDE))
  // Tries the field at the top, in the middle and at the bottom of the window, where a list has
  // room on different sides. For a field 50 high in a window of 650, its upper edge goes to 0, 300
  // and 600.
  for (const height of [0, 0.5, 1]) {
    await hands.reset()
    // Must follow `reset`, which scrolls the page itself.
    await hands.place(field, height)
    await hands.act(field, [click(0.5)])
    await expect.poll(() => hands.opened(field)).toEqual(['clear'])
  }
})

import type { Browser, BrowserContextOptions, Locator, Page } from 'playwright-core'
import { serveBuild } from '../served-build'

/** Builds the page with one of each field, and serves it. */
export async function serveHandsPage() {
  const { port, close } = await serveBuild('hands', { rolldownOptions: { input: 'e2e/hands/index.html' } })
  return { url: `http://localhost:${port}/e2e/hands/`, close }
}

/** A click at a point of a field or button: 0 is its left edge, 1 its right edge. */
export interface Click {
  at: number
  times: number
  /** How far the mouse moves to the right before it is released, in pixels. */
  drag?: number
  /** What to click, if not the field of the case. */
  on?: string
  /** The click count of the first press, if it continues a series. `times` is then the last count. */
  first?: number
}
/** A word typed on a phone, whose keyboard can still replace it by a suggestion. */
export interface OpenWord {
  word: string
}
/** A key that is held down, which repeats it. */
export interface HeldKey {
  held: string
}
/** A click, a word typed on a phone, a held key, the name of a key, or text to type. */
export type Deed = Click | OpenWord | HeldKey | string

export const click = (at: number, on?: string): Click => ({ at, times: 1, on })
export const doubleClick = (at: number, on?: string): Click => ({ at, times: 2, on })

/** A quick tap on a neighbour of the last one. Android counts it as the second click of a series. */
export const tapSoon = (on: string): Click => ({ at: 0.5, first: 2, times: 2, on })

export const drag = (at: number, by: number): Click => ({ at, times: 1, drag: by })

const KEY =
  /^((Shift|Control|Alt)\+)?(Tab|Enter|Escape|Backspace|Space|Home|End|F2|Arrow(Down|Up|Left|Right))$/
/** Selects all, copies or pastes. */
const CLIPBOARD = /^Control\+[acv]$/
const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

/** Opens the page for users who only have a mouse and a keyboard: no field is filled or focused by name. */
export async function openHandsPage(browser: Browser, url: string, options: BrowserContextOptions = {}) {
  const page = await browser.newPage({ viewport: { width: 1366, height: 650 }, ...options })
  await page.goto(url)
  await page.getByLabel('Text', { exact: true }).waitFor()
  return {
    page,
    /** Starts afresh, with a click on empty ground. */
    async reset() {
      await page.keyboard.press('Escape')
      await page.evaluate(() => window.hands.reset())
      // A dialog still catches clicks while it fades away.
      await page.locator('.v-overlay__scrim').first().waitFor({ state: 'hidden' })
      await page.evaluate(() => scrollTo(0, 600))
      await page.mouse.click(2, 2)
    },
    /** Scrolls a field to a height of the window: 0 is its upper edge, 1 its lower one. */
    place: (field: string, height: number) =>
      named(page, field).evaluate((input, share) => {
        const box = input.closest('.v-field')!.getBoundingClientRect()
        scrollBy(0, box.top - share * (innerHeight - box.height))
      }, height),
    /** Returns whether the list or the calendar of a field is open, and whether it covers the field. */
    opened: (field: string) =>
      named(page, field).evaluate((input) => {
        const box = input.closest('.v-field')!.getBoundingClientRect()
        const lists = [...document.querySelectorAll('.v-overlay--active > .v-overlay__content')]
        return lists.map((list) => {
          const over = list.getBoundingClientRect()
          const isAside = over.right <= box.left || over.left >= box.right
          const isInView = over.top >= 0 && over.bottom <= innerHeight
          // The label is on the upper edge of the field.
          const isClear = isAside || over.top >= box.bottom - 1 || over.bottom <= box.top - 7
          return isClear && isInView
            ? 'clear'
            : `covers ${over.top}–${over.bottom} over ${box.top}–${box.bottom}`
        })
      }),
    held: () =>
      page.evaluate(() => JSON.parse(JSON.stringify(window.hands.held)) as typeof window.hands.held),
    async act(field: string, deeds: readonly Deed[]) {
      for (const deed of deeds) {
        if (typeof deed !== 'string' && 'word' in deed) await compose(page, deed.word)
        else if (typeof deed !== 'string' && 'held' in deed) await hold(page, deed.held)
        else if (typeof deed !== 'string') await press(page, named(page, deed.on ?? field), deed)
        else if (KEY.test(deed) || CLIPBOARD.test(deed)) await page.keyboard.press(deed)
        else await page.keyboard.type(deed, { delay: 10 })
        await catchUp(page)
      }
    },
  }
}

/** Waits as long as a quick user does, and on a busy machine until the page has caught up. */
const catchUp = (page: Page) =>
  page.evaluate(() => new Promise((done) => requestAnimationFrame(() => setTimeout(done, 60))))

/** Finds a field, a button or an hour of the clock by its name. */
export const named = (page: Page, name: string): Locator =>
  page
    .getByRole('button', { name, exact: true })
    .or(page.getByRole('option', { name, exact: true }))
    .or(page.getByRole('checkbox', { name, exact: true }))
    .or(page.getByLabel(name, { exact: true }).and(page.locator('input, textarea')))
    .or(page.getByText(name, { exact: true }).and(page.locator('.v-time-picker-clock__item *')))
    .filter({ visible: true })
    .first()

/** Types a word as a phone's keyboard does: the keys cannot be read, and the word is still being composed. */
async function compose(page: Page, word: string) {
  const keyboard = await page.context().newCDPSession(page)
  for (let end = 1; end <= word.length; end++) {
    const text = word.slice(0, end)
    await keyboard.send('Input.dispatchKeyEvent', { type: 'rawKeyDown', windowsVirtualKeyCode: 229 })
    await keyboard.send('Input.imeSetComposition', { text, selectionStart: end, selectionEnd: end })
  }
  await keyboard.detach()
}

async function hold(page: Page, key: string) {
  for (let time = 0; time < 500; time += 50) {
    await page.keyboard.down(key)
    await pause(50)
  }
  await page.keyboard.up(key)
}

/** Presses the mouse as a hand does. The second press of a double-click follows after 70 ms. */
async function press(page: Page, target: Locator, { at, times, drag = 0, first = 1 }: Click) {
  await target.scrollIntoViewIfNeeded()
  const box = await target.boundingBox()
  if (!box) throw new Error('The target is out of sight')
  const [x, y] = [box.x + box.width * at, box.y + box.height / 2]
  await page.mouse.move(x, y)
  for (let clickCount = first; clickCount <= times; clickCount++) {
    if (clickCount > first) await pause(70)
    await page.mouse.down({ clickCount })
    // A hand is slow enough for the page to change under the mouse.
    await page.evaluate(() => new Promise((done) => requestAnimationFrame(() => setTimeout(done))))
    if (drag) await page.mouse.move(x + drag, y, { steps: 4 })
    await page.mouse.up({ clickCount })
  }
}

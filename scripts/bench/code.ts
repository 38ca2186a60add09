/*
 * Measures how much script and style the browser loads for the first screens, and how soon a field
 * accepts text. Each visit gets a browser context of its own, so code cached by one visit cannot
 * make the next look smaller or faster. Within a visit the kilobytes are counted step by step, so
 * the order of the steps decides what is attributed to which screen.
 */
import type { BrowserContextOptions, Page } from 'playwright-core'
import { signIn } from '../../e2e/acme'
import { bytesOf, watchCode } from '../../e2e/loaded-code'
import type { Measurement } from './measurement'

/**
 * The names serve both as keys of the limits and as keys of the results, so they have to be the
 * same in both places.
 */
const SIGN_IN = 'kB of the sign-in page'
const MY_TASKS = 'kB of My Tasks beyond the frame'

export const code: Measurement = {
  title: 'Script and style, compressed',
  most: { [SIGN_IN]: 170, [MY_TASKS]: 150 },
  runs: 1,
  begin:
    ({ page }) =>
    async () => ({
      ...(await visit(page, async (guest) => {
        // Must be set up before the page is opened, to see its first files.
        const added = watchKilobytes(guest)
        await guest.goto(login(page))
        const signInPage = await added()
        await signIn(guest)
        await guest.getByRole('navigation', { name: 'Menu' }).waitFor()
        return { [SIGN_IN]: signInPage, 'kB of the first screen in addition': await added() }
      })),
      ...(await visit(
        page,
        async (member) => {
          const added = watchKilobytes(member)
          // This visit starts with the stored session of the signed-in page, so it skips the
          // sign-in.
          await member.goto(new URL('/welcome', page.url()).href)
          // The result is dropped on purpose: the call moves the starting point, so that the frame
          // does not count towards My Tasks.
          await added()
          await member.locator('nav a[href="/show_list"]').click()
          await member.locator('.work-list').first().waitFor()
          const myTasks = await added()
          await member.getByRole('radio', { name: 'Dashboard' }).click()
          await member.locator('.chart-card svg path').first().waitFor()
          return { [MY_TASKS]: myTasks, 'kB of its dashboard in addition': await added() }
        },
        { storageState: await page.context().storageState() },
      )),
    }),
}

/** Returns a function that gives the kB loaded since its last call. */
function watchKilobytes(page: Page) {
  const loaded = watchCode(page)
  // The total at the last call. If the totals are 160 and then 230 kB, the calls return 160 and
  // 70.
  let former = 0
  return async () => {
    await page.waitForLoadState('networkidle')
    const all = bytesOf(await loaded()) / 1000
    const added = all - former
    former = all
    return added
  }
}

/** The page with only one field shows how long the browser itself takes. */
export const typing: Measurement = {
  title: 'Time until a field can be typed into',
  begin:
    ({ page }) =>
    async () => ({
      'a page with one field': await visit(page, typable('data:text/html,<input>', 'input')),
      'the sign-in page': await visit(page, typable(login(page), 'input[type=email]')),
    }),
}

const login = (page: Page) => new URL('/login', page.url()).href

const typable = (address: string, field: string) => async (page: Page) => {
  const start = performance.now()
  await page.goto(address, { waitUntil: 'commit' })
  // `fill` waits until the field is visible and editable, so the time ends when typing is
  // possible.
  await page.locator(field).fill('a')
  return performance.now() - start
}

/** Runs `use` in a new page with an empty cache. */
async function visit<Result>(
  page: Page,
  use: (page: Page) => Promise<Result>,
  options?: BrowserContextOptions,
): Promise<Result> {
  // `browser()` is null for a persistent context, so the page given must not come from one.
  const own = await page.context().browser()!.newContext(options)
  try {
    return await use(await own.newPage())
  } finally {
    // Closes the context even when `use` fails, so that it does not burden later measurements.
    await own.close()
  }
}

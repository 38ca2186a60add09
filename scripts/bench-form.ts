/*
 * Times how fast a form with many stored rows shows its cells, and how fast a typed letter appears
 * in one. A form per size is stored first, with its size in its name, and only then is the page
 * with their buttons loaded. Each form is opened seven times for the cells, while 41 key presses
 * in its first opening give the letters; the middle of each set is returned in the order of
 * `sizes`.
 */
import type { Browser, Page } from 'playwright-core'
import { openAsAdministrator } from '../e2e/acme'
import { answerToShown, keyToLetter, middle, send } from './bench-screens'

const FIELDS = 20
const KINDS = [
  { field_type: 'Text', answer: 'City Mall' },
  { field_type: 'Numeric', answer: '12' },
  { field_type: 'Date', answer: '2026-03-04' },
  { field_type: 'List', option_list: 'Good,Worn', answer: 'Worn' },
  { field_type: 'Yes/No', yes_no: 'Yes,No', answer: 'Yes' },
]
/**
 * The kinds take turns: ids 1, 6, 11 and 16 are texts, so each of the five kinds comes four times
 * among the 20 fields.
 */
const fields = Array.from({ length: FIELDS }, (_, index) => ({
  ...KINDS[index % KINDS.length]!,
  id: index + 1,
  field_name: `Field ${index + 1}`,
}))

/** A row as it is stored at a place. */
const row = (place: number) =>
  Object.fromEntries(
    fields.flatMap(({ id, answer, field_type, option_list, yes_no }) => [
      [id, answer],
      [`${id}_${place}`, answer],
      [`${id}_field_type`, field_type],
      [`${id}_option_list`, option_list?.split(',') ?? null],
      [`${id}_optional_or_mad`, 0],
      [`${id}_yes_no`, yes_no?.split(',') ?? null],
      [`${id}_date_menu`, ''],
      [`${id}_id`, `${id}_0`],
    ]),
  )

const OPENINGS = 7
const KEYS = 41
const CELL = '[role="cell"] input'

/** Times from the answer to the cells, and from a key to its letter, in a form with each number of rows. */
export async function measureForms(
  browser: Browser,
  ports: { pages: number; backend: number },
  sizes: number[],
): Promise<{ cells: number[]; letter: number[] }> {
  const page = await openAsAdministrator(await browser.newContext(), ports.pages)
  for (const size of sizes) {
    await send(page, `http://localhost:${ports.backend}/tapi/form_maintenance`, {
      form_maintenance: {
        form_name: `Form of ${size} rows`,
        form_type: 'Master',
        form_data: fields,
        completed_form_data: Array.from({ length: size }, (_, place) => row(place)),
      },
    })
  }
  await page.goto(new URL('/form_maintenance', page.url()).href)
  const times = { cells: [] as number[], letter: [] as number[] }
  for (const size of sizes) {
    const cells: number[] = []
    const letters: number[] = []
    // Only the first opening types, after its cells have been timed. The form has then been
    // changed, so going back takes a second press on Leave, which the later openings must not wait
    // for.
    for (let opening = 0; opening < OPENINGS; opening++) {
      cells.push(await open(page, `Fill in Form of ${size} rows`))
      if (opening === 0)
        for (let key = 0; key < KEYS; key++) letters.push(await page.evaluate(keyToLetter, CELL))
      await page.getByRole('button', { name: 'Back' }).click()
      if (opening === 0) await page.getByRole('button', { name: 'Leave' }).click()
      // The old cells have to be gone, or the next opening would take them for its own.
      await page.getByRole('cell').first().waitFor({ state: 'detached' })
    }
    times.cells.push(middle(cells))
    times.letter.push(middle(letters))
  }
  await page.context().close()
  return times
}

async function open(page: Page, name: string) {
  // `answerToShown` looks the button up once without waiting, so it must be there beforehand.
  await page.getByRole('button', { name }).waitFor()
  const answer = '/form_maintenance/'
  return page.evaluate(answerToShown, [`[aria-label="${name}"]`, answer, CELL] as const)
}

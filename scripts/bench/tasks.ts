/*
 * Measures the pages for tasks, checklists and forms. Lists grow through `store`, whereas an
 * editor or a form is built in `begin` for each size, under a name or task id that contains the
 * size. If the runs can repeat a step on an open page, `begin` opens it once. Otherwise each run
 * loads the page again. Start dates are relative to today where the page depends on them.
 */
import type { Measurement } from './measurement'
import { numbers } from './numbers'

const DAY = 24 * 3600 * 1000
/**
 * Negative numbers give past days. The result is the date in UTC, without the time.
 */
const dayFromNow = (days: number) => new Date(Date.now() + days * DAY).toISOString().slice(0, 10)

/** Fields of the administrator's work. */
const work = { users_id: 1, checklist_tasks_id: 1, start_time: '09:00:00', status: 'assigned' }

/**
 * The offsets for the numbers 0, 1 and 2 are -2, 0 and 2 days, and then they repeat.
 */
export const myTasks: Measurement = {
  title: 'My Tasks, by open items',
  sizes: [50, 1000],
  aim: 3,
  // A third each is overdue, due today and due in the next days.
  store: ({ insert }, number) =>
    insert('assigned_tasks', {
      ...work,
      frequency: 'Weekly',
      start_date: dayFromNow(((number % 3) - 1) * 2),
    }),
  begin: (page) => async () => {
    await page.goTo('/welcome')
    const shown = { click: 'nav a[href="/show_list"]', answer: '/tasks_assigned/', shows: '.work-list li' }
    return { 'from answer to cards': await page.timeFromAnswer(shown) }
  },
}

/**
 * As 97 and 365 have no common factor, 365 numbers in a row hit each day from -182 to 182 once.
 * The first three give -182, -85 and 12, so even 100 tasks are spread widely. With 10,000, each
 * day has 27 or 28.
 */
export const calendar: Measurement = {
  title: "The calendar's next month, by occurrences",
  sizes: [100, 10_000],
  aim: 2,
  runs: 41,
  // Spread over half a year before and after today. Two thirds are done.
  store: ({ insert }, number) =>
    insert('assigned_tasks', {
      ...work,
      frequency: 'Daily',
      occurance: 'Once',
      start_date: dayFromNow(((number * 97) % 365) - 182),
      status: number % 3 ? 'completed' : 'assigned',
    }),
  async begin({ page, goTo, timeOf }) {
    await goTo('/show_list')
    await page.getByRole('radio', { name: 'Calendar' }).click()
    // Waits for an event, so that the tasks are loaded before the first click.
    await page.locator('.month .event').first().waitFor()
    // Going forward and back keeps all runs within two months. Clicking only "Next" would soon
    // leave the days that have tasks.
    return async (run) => ({
      'from click to month': await timeOf({ at: `[aria-label="${run % 2 ? 'Previous' : 'Next'}"]` }),
    })
  },
}

export const checklists: Measurement = {
  title: 'Checklists',
  sizes: [50, 2000],
  aim: 3,
  store: ({ insert }, number) =>
    insert('chcklistmasters', { name: `Round ${number}`, templatename: 'process' }),
  // Starts elsewhere, so that the click loads the list. The awaited label begins with "Edit
  // Round", the name that `store` gives, so other checklists do not end the wait.
  begin: (page) => async () => {
    await page.goTo('/case_instances')
    const shown = {
      click: 'nav a[href="/MainChecklist"]',
      answer: 'chcklistmasters_with_user_id',
      shows: '[aria-label^="Edit Round"]',
    }
    return { 'from answer to rows': await page.timeFromAnswer(shown) }
  },
}

export const checklistEditor: Measurement = {
  title: 'The editor of a checklist, by its tasks',
  sizes: [10, 300],
  aim: 1.5,
  runs: 41,
  async begin({ page, insert, goTo, timeOf }, size) {
    // Contains the size, because the search and the button below must find this checklist and not
    // the one from the smaller size.
    const name = `Round of ${size} tasks`
    const checklist_id = insert('chcklistmasters', { name, templatename: 'process' })
    for (const number of numbers(size))
      insert('chcklist_tasks', { checklist_id, name: `Task ${number}`, display_order: number + 1 })
    await goTo('/MainChecklist')
    await page.getByRole('textbox', { name: 'Search' }).fill(name)
    await page.getByRole('button', { name: `Edit ${name}` }).click()
    // "Task 5" exists at both sizes, as the smaller one has the tasks 0 to 9. The run number makes
    // each text a new one.
    return async (run) => ({
      'from key to letter': await timeOf({ at: 'input[aria-label="Task 5"]', text: `Look ${run}` }),
    })
  },
}

/**
 * Each kind has an answer that fits it. Choices are written with commas here, and `formRow` splits
 * them into lists.
 */
const KINDS = [
  { field_type: 'Text', answer: 'City Mall' },
  { field_type: 'Numeric', answer: '12' },
  { field_type: 'Date', answer: '2026-03-04' },
  { field_type: 'List', option_list: 'Good,Worn', answer: 'Worn' },
  { field_type: 'Yes/No', yes_no: 'Yes,No', answer: 'Yes' },
]
/**
 * Goes through the five kinds four times, so fields 1, 6, 11 and 16 are texts. Ids start at 1.
 */
const form_data = numbers(20).map((number) => ({
  ...KINDS[number % KINDS.length]!,
  id: number + 1,
  field_name: `Field ${number + 1}`,
}))

/** Returns a row of the form as it is saved. */
const formRow = (place: number) =>
  Object.fromEntries(
    form_data.flatMap(({ id, answer, field_type, option_list, yes_no }) => [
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

const CELL = '[role="cell"] input'

export const forms: Measurement = {
  title: 'A form of 20 fields, by its rows',
  sizes: [20, 1000],
  aim: 2,
  runs: 3,
  begin(page, size) {
    const form_name = `Form of ${size} rows`
    // The number of a row becomes its `place`. Row 7 holds the answer to field 1 under both `1`
    // and `1_7`.
    const completed_form_data = numbers(size).map(formRow)
    page.insert('form_maintenance', { form_name, form_type: 'Master', form_data, completed_form_data })
    // Each run returns to the list of forms, since the click that opens the form is there. The
    // first cell belongs to a text field, so it accepts the words typed below.
    return async (run) => {
      await page.goTo('/form_maintenance')
      const click = `[aria-label="Fill in ${form_name}"]`
      return {
        'from answer to cells': await page.timeFromAnswer({
          click,
          answer: '/form_maintenance/',
          shows: CELL,
        }),
        'from key to letter': await page.timeOf({ at: CELL, text: `City ${run}` }),
      }
    }
  },
}

/** The number of entries in each saved row. */
const EACH = 50

export const formAnswers: Measurement = {
  title: 'The answers to a form, by entries',
  sizes: [50, 5000],
  aim: 3,
  begin(page, size) {
    // Gives each size a task id of its own, 9050 or 14000, so that the larger one does not include
    // the entries of the smaller one.
    const task = 9000 + size
    const form = (number: number) => ({
      form_data: ['Place', 'Counter', 'Remark'].map((field_name) => ({
        field_name,
        field_type: 'Text',
        ipval: `${field_name} ${number}`,
      })),
    })
    // Counts entries, not rows: 50 entries make one row and 5,000 make 100. A size that is no
    // multiple of `EACH` would be exceeded by the last row.
    for (let stored = 0; stored < size; stored += EACH) {
      page.insert('assigned_tasks', {
        ...work,
        checklist_tasks_id: task,
        status: 'completed',
        start_date: '2026-03-04',
        completion_date: '2026-03-04 10:00:00',
        completed_form_data: numbers(EACH).map(form),
      })
    }
    const asked = encodeURIComponent(JSON.stringify({ checklist_tasks_id: task }))
    // Accepts table rows as well as cards, whichever the page shows.
    const shown = { answer: 'task_level_assign', shows: 'main tbody:not([aria-hidden]) tr, .card-list li' }
    return async () => ({
      'from answer to rows': await page.timeFromAnswer({
        path: `/dynamicFormAnswers?itemObj=${asked}`,
        ...shown,
      }),
    })
  },
}

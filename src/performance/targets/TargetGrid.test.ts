/*
 * Mounts the target grid on reactive rows and drives it as a person would, by filling fields,
 * pressing keys and pasting. The grid writes into the same row objects that the tests hold, so
 * most results are read from the rows, and only messages and focus from the page.
 */
import { expect, it } from 'vitest'
import { reactive } from 'vue'
import { mount } from '../../../test/mount'
import { settle } from '../../../test/person'
import type { TargetRow } from './target-record'
import TargetGrid from './TargetGrid.vue'

/** Shows the targets of some employees, and says whether their changes are percentages. */
function showTargets(employees: Record<string, boolean>, periods: string[], more = {}) {
  // Rows run employee by employee, each with its periods in order: Meera Apr, Meera May, Imran
  // Apr, Imran May. The arrays expected in the tests follow this order.
  const rows = reactive(
    Object.entries(employees).flatMap(([name, base_target_toggle]) => {
      // All periods of an employee share this one object, as in built rows, where functions such
      // as `stepOthers` group rows by its identity.
      const target = { employee_id: name, emp_full_name: name, kpi_id: 1, kpi_name_with_code: 'Attendance' }
      const shown = { shown: true, base_performance: 100, expected_change: 5, levels: [] }
      return periods.map((period) => ({ target, period, base_target_toggle, ...shown }))
    }),
  ) as unknown as TargetRow[]
  const grid = mount(TargetGrid, () => ({ rows, levels: [], periodText: 'Month', ...more }))
  return { rows, grid }
}

it('copies a change only to visible rows, and warns if it means something else for some of them', async () => {
  const { rows, grid } = showTargets({ Meera: true, Imran: false }, ['Apr', 'May'], {
    search: 'Apr',
    copies: ['below'],
  })
  await grid.fill('Meera, Attendance, Apr, Expected Change', '10')
  document.querySelector<HTMLElement>('[data-column="expected_change"] button')!.click()
  await grid.see('The copied change is an amount, not a percentage, for Imran, Attendance')
  // The search hides the May rows, so they keep their 5, while the 10 goes from Meera's April to
  // Imran's.
  expect(rows.map(({ expected_change }) => Number(expected_change))).toEqual([10, 5, 10, 5])
})

it.each([
  ['Enter', 'Base Performance', 'Base Performance'],
  ['Tab', 'Expected Change', 'Base Performance'],
])('%s in the last line continues on the next page', async (key, from, to) => {
  // The page ends after Person 12, so a thirteenth line is needed to have something to continue
  // on.
  const names = Array.from({ length: 13 }, (_, index) => `Person ${index + 1}`)
  const { grid } = showTargets(Object.fromEntries(names.map((name) => [name, true])), ['Apr'], {
    paged: true,
  })
  await grid.fill(`Person 12, Attendance, Apr, ${from}`, '7')
  const last = document.querySelector<HTMLElement>(`[aria-label="Person 12, Attendance, Apr, ${from}"]`)!
  last.focus()
  // A dispatched key event does not move the focus by itself, not even Tab, so the new focus must
  // come from the grid's own handler.
  last.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }))
  await grid.see('Person 13')
  expect(document.activeElement!.getAttribute('aria-label')).toBe(`Person 13, Attendance, Apr, ${to}`)
})

it.each([
  ['one for each period', 'Imran, Attendance, Apr', '7\t8\t9', [100, 100, 100, 7, 8, 9], 5],
  ['percentages', 'Imran, Attendance, Apr', '10.00%\t96.4%\t-5 %', [100, 100, 100, 10, 96.4, -5], 5],
  ['fewer', 'Imran, Attendance, Apr', '7\t8', [100, 100, 100, 7, 100, 100], 8],
  ['from another period on', 'Meera, Attendance, May', '7\t8\t9', [100, 7, 100, 100, 100, 100], 8],
  ['several rows', 'Meera, Attendance, Apr', '7\t8\t9\n4\t5\t6\n', [100, 100, 100, 100, 100, 100], 5],
  ['base and change', 'Meera, Attendance, Apr', '7\t8\n4\t6\n', [7, 4, 100, 100, 100, 100], 8],
])(
  'pastes values from one row down the periods of a KPI only if they fit: %s',
  async (_, line, text, bases, change) => {
    const { rows } = showTargets({ Meera: true, Imran: true }, ['Apr', 'May', 'Jun'])
    await settle()
    const event = Object.assign(new Event('paste', { bubbles: true }), {
      clipboardData: { getData: () => text },
    })
    document.querySelector(`input[aria-label="${line}, Base Performance"]`)!.dispatchEvent(event)
    // Three values fit April to June and become bases. From May on only two periods are left, so 7
    // becomes the base and 8 the change of that row.
    expect(rows.map(({ base_performance }) => Number(base_performance))).toEqual(bases)
    // Each change starts at 5, so a maximum of 8 shows that the second value went into the change
    // column instead of the next period.
    expect(Math.max(...rows.map(({ expected_change }) => Number(expected_change)))).toBe(change)
  },
)

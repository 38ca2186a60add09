import { expect, it } from 'vitest'
import { reactive } from 'vue'
import { mount } from '../../../test/mount'
import type { TargetRow } from './target-record'
import TargetGrid from './TargetGrid.vue'

it('copies a change only to visible rows, and warns if it means something else for some of them', async () => {
  const row = (employee: string, period: string, base_target_toggle: boolean) => ({
    target: { employee_id: employee, emp_full_name: employee, kpi_id: 1, kpi_name_with_code: 'Attendance' },
    period,
    shown: true,
    base_target_toggle,
    base_performance: 100,
    expected_change: 5,
    levels: [],
  })
  const rows = reactive(
    [
      ['Meera', true],
      ['Imran', false],
    ].flatMap(([name, percent]) =>
      ['Apr', 'May'].map((month) => row(name as string, month, percent as boolean)),
    ),
  ) as unknown as TargetRow[]
  const grid = mount(TargetGrid, () => ({
    rows,
    levels: [],
    periodText: 'Month',
    search: 'Apr',
    copies: ['below'],
  }))

  await grid.fill('Meera, Attendance, Apr, Expected Change', '10')
  document.querySelector<HTMLElement>('[data-column="expected_change"] button')!.click()
  await grid.see('The copied change is an amount, not a percentage, for Imran, Attendance')
  expect(rows.map(({ expected_change }) => Number(expected_change))).toEqual([10, 5, 10, 5])
})

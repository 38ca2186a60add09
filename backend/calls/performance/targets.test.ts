/*
 * Checks over the backend's own calls that replacing a daily target for one day leaves its other
 * days in force. It sets three days, ends that target, sets a second one that refers to the first,
 * and reads the month back.
 */
import { expect, it } from 'vitest'
import { createBackend } from '../../backend'
import { signIn } from '../../testing'

it('keeps the days of a daily target that a change does not mention', async () => {
  const backend = createBackend()
  const call = await signIn('Administrator', 'acme', backend)
  const { id: emp_id } = backend.row('employee', { name: 'Asha' })
  // The daily report shows days of the level with this flag, so the targets must be entered for
  // it.
  const { id: rating_id } = backend.row('performance_rating', { changeflag: 'Y' })
  const pair = { kpi_id: 2, emp_id, year: '2020-21' }

  // The target is created first because its days need its id. The returned id lets the second
  // target name the one it follows.
  const setDays = async (vr_set_target_id: unknown, days: Record<string, number>) => {
    const set_target = [{ ...pair, frequency: 'Daily', effective_from: '2020-04-01', vr_set_target_id }]
    const { body } = await call('POST', '/tapi/set_target_multiple_insert', { set_target })
    const [{ id: set_target_id }] = body.data as [{ id: number }]
    const daily_target = Object.entries(days).map(([freq_date, freq_value]) => ({
      ...pair,
      set_target_id,
      rating_id,
      freq_date,
      freq_month: 'Apr',
      freq_value,
    }))
    await call('POST', '/tapi/daily_target_multiple_insert', { daily_target })
    return set_target_id
  }
  const first = await setDays(null, { '2020-04-01': 10, '2020-04-02': 10, '2020-04-03': 10 })
  await call('PUT', `/tapi/set_target/${first}`, { set_target: { effective_to: '2020-04-02' } })
  await setDays(first, { '2020-04-02': 25 })

  const asked = `entity_id=1&active_year=2020-21&props_employeeId[]=${emp_id}&props_kpiId[]=2`
  const range = 'from_date=2020-04-01&to_date=2020-04-30'
  const { body } = await call('GET', `/tapi/get_load_Daily_targets_actuals?${asked}&${range}`)
  const days = body.daily_target as { target_freq_date: string; targets: number }[]
  // The report reads days of one open target, so the first and third day must by now belong to the
  // second. The changed day appears once, with 25.
  expect(days.map(({ target_freq_date, targets }) => [target_freq_date, targets])).toEqual([
    ['2020-04-01', 10],
    ['2020-04-02', 25],
    ['2020-04-03', 10],
  ])
})

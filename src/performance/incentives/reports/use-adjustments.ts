import { computed, reactive, ref, toRaw, watch } from 'vue'
import { $tenant } from '@/frame/requests/http'
import { screen_auth } from '@/frame/session/rights'
import { askBeforeLeaving } from '@/kit/forms/leaving'
import { wasRejected } from '@/kit/requests/rejections'
import { ExplainedError } from '@/kit/requests/save-failure'
import { refreshed } from '@/kit/requests/shared-record'
import { useWriting } from '@/kit/requests/writing'
import { sameId, type Id } from '@/kit/values/ids'
import { sumOf } from '@/kit/values/money'
import { readNumber } from '@/kit/values/numbers'
import { switchOffAll } from '../../switch-off'
import { useOwnPay } from '../own-pay'
import { earnedFor, payeeOf, type ReportRow } from './report-row'
import type { useReport } from './use-report'

/** Whether a row has an adjustment to save: any entered text, or a saved value other than 0. */
const counts = (typed: string | undefined, stored: ReportRow['adjustment']) =>
  typed === undefined ? Boolean(Number(stored)) : typed.trim() !== ''

/** Keeps the adjustments that the user enters for earned amounts, and saves all of them together. */
export function useAdjustments<Row extends ReportRow>(
  report: ReturnType<typeof useReport<Row>>,
  record: (row: Row, adjustment: unknown) => object,
) {
  const rows = () => report.rows as readonly Row[]
  const isOwn = useOwnPay()
  /** Whether the user may set incentives, and can therefore adjust amounts of people outside their team. */
  const setsIncentives = screen_auth('SCN_INCENTIVE_POLICY', 'add_screen')
  const isLocked = (row: Row) => isOwn(payeeOf(row)) || !(setsIncentives || report.isOfLine(row))
  const typed = reactive(new Map<string, string>())
  /** `stored`: the new adjustments are saved. `done`: the previous ones are also inactive. */
  const state = ref<'open' | 'stored' | 'done'>('open')
  askBeforeLeaving(
    () =>
      state.value === 'stored' || (state.value === 'open' && [...typed.values()].some((text) => text.trim())),
  )

  const valueOf = ({ id, adjustment }: Row) => typed.get(id) ?? adjustment
  /** Returns all entered values and tracks them as a whole. Tracking ten thousand rows one by one is slow. */
  const allTyped = (): ReadonlyMap<string, string> => (typed.size, toRaw(typed))
  const affected = computed(() => {
    const texts = allTyped()
    return state.value !== 'done'
      ? rows().filter((row) => counts(texts.get(row.id), row.adjustment) && !isLocked(row))
      : []
  })
  const total = computed(() => {
    const texts = allTyped()
    return sumOf(rows().map(({ id, adjustment }) => texts.get(id) ?? adjustment))
  })
  const fault = (row: Row) => Number.isNaN(readNumber(typed.get(row.id)))
  /** Whether the field of a saved adjustment was cleared. This changes nothing: only 0 removes it. */
  const isEmptied = ({ id, adjustment }: Row) => typed.get(id)?.trim() === '' && Boolean(Number(adjustment))

  function type(row: Row, text: string | null) {
    typed.set(row.id, text ?? '')
    state.value = 'open'
  }
  /**
   * Copies an adjustment to the rows below it. `found` contains those that match the search, on all pages.
   */
  function copyforallValues(row: Row, found: readonly Row[]) {
    const value = String(valueOf(row) ?? '')
    const start = found.findIndex(({ id }) => id === row.id)
    for (const one of found.slice(start)) if (!isLocked(one)) typed.set(one.id, value)
    state.value = 'open'
  }

  /** The ids of adjustments that have been replaced, but are still active. */
  const replaced = new Set<Id>()
  /** Whether adjustments may have been saved since the last load. Changes may then be the user's own. */
  let mayBeSaved = false

  // Reloaded rows contain the latest adjustments.
  watch(
    rows,
    () => {
      typed.clear()
      state.value = 'open'
      mayBeSaved = false
    },
    { flush: 'sync' },
  )

  const { busy: saving, write } = useWriting('Adjustments')
  const message = ref('')
  async function adjustmentsave() {
    const wrong = affected.value.find(fault)
    if (wrong) return void (message.value = `The adjustment of ${wrong.emp_full_name} is not a number`)
    await write(
      storeAll,
      (error) => void (message.value = error instanceof ExplainedError ? error.message : 'Try Again Later!'),
    )
  }

  async function storeAll() {
    if (state.value === 'open') await store()
    // The previous adjustments stay active until the new ones are saved.
    await switchOffAll(replaced, 'updatefalse_incentive_report_multiple', (incentive_report_id) => ({
      incentive_report_id,
    }))
    state.value = 'done'
    message.value = 'Saved Successfully!'
  }

  async function store() {
    const changed = await catchUp()
    // After a save without a response, these changes may come from that save.
    if (!mayBeSaved && changed.length) {
      throw new ExplainedError(
        `Someone else has adjusted the amounts of ${changed.join(', ')} in the meantime. Save again to replace their changes with yours.`,
      )
    }
    const stored = affected.value
    mayBeSaved = true
    const answer = await $tenant
      .post<{ status: string }>('incentive_report_multiple_insert', {
        incentive__report: stored.map((row) => record(row, valueOf(row))),
      })
      .catch((error: unknown) => {
        mayBeSaved = !wasRejected(error)
        throw error
      })
    if (answer.data.status !== 'success') throw new Error(`The answer was ${answer.data.status}`)
    for (const { adjustment_id } of stored) if (adjustment_id) replaced.add(adjustment_id)
    state.value = 'stored'
  }

  /**
   * Loads the latest adjustments into the rows. Returns the names of employees whose amounts both the user
   * and someone else have adjusted.
   */
  async function catchUp() {
    const changed = new Set<string>()
    const stored = new Map((await refreshed([...rows()], report.peek)).map((row) => [earnedFor(row), row]))
    for (const row of rows()) {
      const { adjustment, adjustment_id } = stored.get(earnedFor(row)) ?? row
      if (sameId(adjustment_id, row.adjustment_id)) continue
      if (row.adjustment_id) replaced.add(row.adjustment_id)
      Object.assign(row, { adjustment, adjustment_id })
      if (typed.get(row.id)?.trim()) changed.add(row.emp_full_name)
    }
    return [...changed]
  }

  return reactive({
    valueOf,
    isLocked,
    affected,
    total,
    fault,
    isEmptied,
    type,
    copyforallValues,
    saving,
    message,
    adjustmentsave,
    isSaved: computed(() => state.value === 'done'),
  })
}

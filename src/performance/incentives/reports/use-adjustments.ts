import { computed, reactive, ref } from 'vue'
import { $tenant } from '@/frame/http'
import { screen_auth } from '@/frame/rights'
import { askBeforeLeaving } from '@/kit/forms/leaving'
import { wasRefused } from '@/kit/requests/create-once'
import { logFailure } from '@/kit/requests/log'
import type { Id } from '@/kit/values/ids'
import { sumOf } from '@/kit/values/money'
import type { ReportRow } from './report-row'

interface Options<Row> {
  /** The rows that a save and the sums cover. */
  rows: () => readonly Row[]
  record: (row: Row, adjustment: unknown) => object
  /** Reads the rows anew without showing them. */
  peek: () => Promise<readonly Row[]>
}

/** A typed text counts whatever it says, a stored adjustment unless it is 0. */
const counts = (typed: string | undefined, stored: ReportRow['adjustment']) =>
  typed === undefined ? Boolean(Number(stored)) : typed.trim() !== ''

const isNumber = (text: string) => text.trim() === '' || Number.isFinite(Number(text))

/** Corrections of earned amounts: typed beside the rows, and stored for all of them at once. */
export function useAdjustments<Row extends ReportRow>({ rows, record, peek }: Options<Row>) {
  const typed = reactive(new Map<string, string>())
  askBeforeLeaving(() => typed.size > 0)

  const valueOf = ({ id, adjustment }: Row) => typed.get(id) ?? adjustment
  /** Everybody sees the own amounts; not everybody corrects them. */
  const mayAdjust = screen_auth('SCN_INCENTIVE_POLICY', 'add_screen')
  const affected = computed(() =>
    mayAdjust ? rows().filter((row) => counts(typed.get(row.id), row.adjustment)) : [],
  )
  const total = computed(() => sumOf(rows().map(valueOf)))
  const fault = (row: Row) => !isNumber(typed.get(row.id) ?? '')

  /** Earlier adjustments that are still in force although others have taken their place. */
  let former: Id[] = []
  let isStored = false
  /** Whether an answer got lost: what was sent may be there. */
  let isUnsure = false

  function type(row: Row, text: string | null) {
    typed.set(row.id, text ?? '')
    isStored = false
  }
  function copyforallValues(row: Row) {
    const value = String(valueOf(row) ?? '')
    const all = rows()
    for (const { id } of all.slice(all.indexOf(row))) typed.set(id, value)
    isStored = false
  }

  const saving = ref(false)
  const message = ref('')
  async function adjustmentsave() {
    const wrong = affected.value.find(fault)
    if (wrong) return void (message.value = `The adjustment of ${wrong.emp_full_name} is no number`)
    saving.value = true
    try {
      if (!isStored) {
        const known = isUnsure ? [...affected.value, ...(await replacedSince())] : affected.value
        former = [...new Set([...former, ...known.flatMap(({ adjustment_id }) => adjustment_id ?? [])])]
        isUnsure = true
        const answer = await $tenant.post<{ status: string }>('incentive_report_multiple_insert', {
          incentive__report: affected.value.map((row) => record(row, valueOf(row))),
        })
        isUnsure = false
        if (answer.data.status !== 'success') throw new Error(`The answer was ${answer.data.status}`)
        isStored = true
      }
      // The earlier ones count until the new ones are there.
      if (former.length) {
        await $tenant.get('updatefalse_incentive_report_multiple', {
          params: { incentive_report_id: former },
        })
      }
      drop()
      message.value = SAVED
    } catch (error) {
      if (wasRefused(error)) isUnsure = false
      logFailure('Adjustments', error)
      message.value = 'Try Again Later!'
    } finally {
      saving.value = false
    }
  }

  /** The affected rows as they are stored now. */
  async function replacedSince() {
    const keyOf = (row: Row) => JSON.stringify(record({ ...row, adjustment_id: null }, 0))
    const wanted = new Set(affected.value.map(keyOf))
    return (await peek()).filter((row) => wanted.has(keyOf(row)))
  }

  /** Rows that have been read anew bring their own adjustments. */
  function drop() {
    typed.clear()
    former = []
    isStored = isUnsure = false
  }

  return reactive({
    valueOf,
    mayAdjust,
    affected,
    total,
    fault,
    type,
    copyforallValues,
    saving,
    message,
    adjustmentsave,
    drop,
  })
}

export const SAVED = 'Saved Successfully!'

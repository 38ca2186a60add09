import { computed, markRaw, reactive, ref, shallowRef } from 'vue'
import { latestOnly } from '@/kit/requests/latest-only'
import { logFailure } from '@/kit/requests/log'
import { latestOf } from '@/kit/values/dates'
import type { RatingLevel } from '../scorecard/rating-set'
import type { Frequency, Month } from '../year/appraisal-year'
import { buildDays, buildRows } from './build-rows'
import { checkRange, daysBetween } from './days'
import type { Pair } from './read-targets'
import type { AssignedTarget, TargetRow } from './target-record'
import type { TargetKind } from './target-kinds'

export interface EditorInputs {
  kind: TargetKind
  pairs: readonly Pair[]
  year: string
  levels: readonly RatingLevel[]
  months: readonly Month[]
  /** The frequency, if the user cannot select it. */
  frequency?: Frequency
  /** The targets, if the parent has already loaded them. */
  given?: readonly AssignedTarget[]
  /** The preselected months. */
  periods?: readonly string[]
}

export const NON_MONTHLY: Frequency[] = ['Quarterly', 'HalfYearly', 'Yearly']

/** The state of a target grid: the loaded targets, the selected periods and the resulting rows. */
export function useTargetEditor({ kind, pairs, year, levels, months, given, ...inputs }: EditorInputs) {
  const loaded = shallowRef<AssignedTarget[]>([])
  const rows = ref<TargetRow[]>([])
  const failed = ref(false)
  const latest = latestOnly()
  const frequency = ref<Frequency | null>(inputs.frequency ?? null)
  const chosen = ref<string[]>([])
  const range = reactive({ from: null as string | null, to: null as string | null })
  const message = ref('')
  const names = months.map(({ monthname }) => monthname)
  /** Whether a target was set in advance, for a year after the selected one. */
  const isLater = ({ vr_set_target_year: its }: AssignedTarget) => Boolean(its && its > year)

  /** The frequency of the targets, if the user selects months. */
  const byMonth: Frequency = kind.customMonths ? 'Custom' : 'Monthly'
  const { chooses } = kind.choice

  function build() {
    const choice = {
      frequency: frequency.value!,
      months: chosen.value,
      onlyChosen: Boolean(kind.onlyChosen) || (frequency.value === 'Custom' && !chooses),
      steps: kind.steps,
      startsEmpty: Boolean(kind.startsEmpty),
      customMonths: kind.customMonths,
    }
    rows.value = frequency.value ? buildRows(loaded.value, choice, levels, months) : []
  }

  function buildRange(bounds: { first?: string; last?: string }) {
    message.value = checkRange(range.from, range.to, bounds)
    frequency.value = 'Daily'
    rows.value = message.value ? [] : buildDays(loaded.value, daysBetween(range.from!, range.to!), levels)
  }

  /** Preselects the frequency and the months that match the loaded targets. */
  function begin() {
    const [first] = loaded.value
    const current = first?.vr_set_target_frequency || null
    if (chooses === 'months') {
      frequency.value = byMonth
      const isWhole = kind.selectsAllMonths?.(loaded.value, byMonth)
      chosen.value = inputs.periods?.length ? [...inputs.periods] : isWhole ? names : []
    } else if (chooses === 'frequency') {
      frequency.value = current && NON_MONTHLY.includes(current) ? current : null
    } else if (!chooses) {
      if (!kind.startsEmpty) frequency.value = current ?? inputs.frequency ?? null
      chosen.value = frequency.value === 'Custom' ? (first?.custom_month ?? []) : names
    }
    if (chooses !== 'days') build()
  }

  async function read() {
    failed.value = false
    try {
      const answer = await latest(given ? Promise.resolve([...given]) : kind.read(pairs, year))
      if (!answer) return
      loaded.value = answer.map((target) => markRaw(target))
      begin()
    } catch (error) {
      logFailure('Targets', error)
      failed.value = true
    }
  }
  void read()

  return reactive({
    loaded,
    rows,
    failed,
    frequency,
    chosen,
    range,
    message,
    reading: computed(() => latest.waiting),
    /** The earliest possible start date of new targets. They cannot begin before those that they replace. */
    earliest: computed(() =>
      latestOf(
        kind.limited ? loaded.value[0]?.effective_from : undefined,
        ...loaded.value
          .filter((target) => !kind.stores.followsStart || !isLater(target))
          .map((target) => target.vr_set_target_effective_from),
      ),
    ),
    read,
    build,
    buildRange,
  })
}

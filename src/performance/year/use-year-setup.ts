import { computed, reactive, ref, watch } from 'vue'
import { useActiveRecords } from '@/frame/requests/record-list'
import type { RatingLevel } from '../scorecard/rating-set'
import { yearOf, yearsAround } from './appraisal-year'
import { useMonths } from './use-months'

/** Lists the active rating levels. */
export const useLevels = () => useActiveRecords<RatingLevel>('performance_rating')

/** Loads the months of the year and the levels, which targets depend on. Also keeps the selected year. */
export function useYearSetup() {
  const months = useMonths()
  const levels = useLevels()
  const year = ref('')
  watch(
    () => months.rows,
    (rows) => {
      if (rows.length === 12) year.value ||= yearOf(new Date(), rows)
    },
  )
  return reactive({
    months,
    levels,
    year,
    years: yearsAround(new Date()),
    choose: (chosen: string) => void (year.value = chosen),
    isReady: computed(() => months.rows.length === 12 && levels.count !== undefined),
    failed: computed(() => months.failed || levels.failed),
    reading: computed(() => months.reading || levels.reading),
    readAgain: () => Promise.all([months.readAgain(), levels.readAgain()]),
  })
}

export type YearSetup = ReturnType<typeof useYearSetup>

import { computed, shallowRef, type Ref, type ShallowRef } from 'vue'
import type { ListedRows } from '@/kit/lists/listed-rows'
import { logFailure } from '@/kit/requests/log'
import { today } from '@/kit/values/dates'
import { sameId } from '@/kit/values/ids'
import { readOpenRatings } from '../open-ratings'
import type { Person } from '../reporting/people'
import { reportingDefaults, reportingMap, wouldLoop } from '../reporting/reporting-line'
import { employeeForm, type EmployeeForm, type EmployeeRecord } from './employee-form'

/** Updates the entries that depend on an employee's head, and warns if open ratings change hands. */
export function useNewHead(
  form: Ref<EmployeeForm>,
  loaded: ShallowRef<EmployeeRecord | undefined>,
  people: ListedRows<Person>,
) {
  const parentOf = computed(() => reportingMap(people.rows))
  const saved = computed(() => employeeForm(loaded.value))
  const isSavedHead = () => sameId(form.value.reporting_to || null, saved.value.reporting_to || null)

  /** The start date that the form has filled in. If the field differs, the user has changed it. */
  let filledIn: string | null = null

  /**
   * Lets the line to another head start today. The saved head and an employee's first head keep the saved date.
   */
  function restartLine() {
    if (form.value.effectivefrom !== filledIn) return
    const { reporting_to, effectivefrom } = saved.value
    const isFirstHead = !reporting_to && effectivefrom
    filledIn = isSavedHead() || isFirstHead ? effectivefrom : today()
    form.value.effectivefrom = filledIn
  }

  /** The appraisal periods in which the employee has not been fully rated. Loaded when the head changes. */
  const openRatings = shallowRef<string[]>()
  function findOpenRatings() {
    if (openRatings.value) return
    openRatings.value = []
    readOpenRatings(loaded.value!.id)
      .then((periods) => (openRatings.value = periods))
      .catch((error) => logFailure('Appraisals of an employee', error))
  }

  /** Returns the raters as a string to compare. It is empty if there are none. */
  const ratersOf = ({ appraisers, reviewer }: EmployeeForm) =>
    `${appraisers.filter(Boolean).join()} ${reviewer || ''}`.trimEnd()

  /** Whether others would take over from the employee's appraisers and reviewer, together with a new head. */
  const losesRaters = computed(() => {
    const before = ratersOf(saved.value)
    return !isSavedHead() && before !== '' && ratersOf(form.value) !== before
  })

  return {
    /** Must be called whenever the form has been filled with the saved record. */
    restart: () => (filledIn = form.value.effectivefrom),

    /** Runs after the user has chosen a head. Also proposes the appraisers and the reviewer. */
    changed() {
      const { reporting_to } = form.value
      const { appraisers, reviewer } = saved.value
      if (reporting_to)
        Object.assign(
          form.value,
          isSavedHead()
            ? { appraisers: [...appraisers], reviewer }
            : reportingDefaults(parentOf.value, reporting_to),
        )
      if (!loaded.value) return
      restartLine()
      findOpenRatings()
    },

    /** Returns what the user should know before they save another head. */
    hint: () =>
      openRatings.value?.length && losesRaters.value
        ? `The new appraisers and reviewer also take over ${openRatings.value.join(', ')}. To avoid this, keep the previous ones for now`
        : undefined,

    /** Whether the user has chosen a head who reports to this employee. */
    isCircular() {
      const head = form.value.reporting_to
      if (!loaded.value || !head || isSavedHead()) return false
      return wouldLoop(parentOf.value, loaded.value.id, head)
    },
  }
}

/*
 * Reads the appraisal year with its periods and launches, and sends the requests that change them.
 * `useCycle` joins four lists into one reactive object, `yearSave` builds a chain of four steps in
 * which the second needs the record stored by the first, and `launch` closes before it inserts.
 * The entity is read from the session when a request is built, not when these functions are set
 * up. Neither `yearSave` nor `launch` reads the lists again, so a caller that shows them has to
 * call `fetchconfig` afterwards.
 */
import { reactive, ref } from 'vue'
import { $tenant } from '@/frame/requests/http'
import { useActiveRecords } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import { resumable } from '@/kit/requests/chain'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { isNotFound } from '@/kit/requests/rejections'
import { path } from '@/kit/requests/path'
import { sendAll } from '@/kit/requests/send-all'
import { FinalError } from '@/kit/requests/save-failure'
import { sameId, type Id } from '@/kit/values/ids'
import { switchOff } from '../../switch-off'
import { useMonths } from '../../year/use-months'
import type { CycleFrequency, LaunchedRow, OpenPeriod } from './launch-rows'
import { storedYear, yearType, type YearDates } from './year-dates'

export interface StoredYear {
  id: Id
  begin_date: string
  begin_month: string
  end_date: string
}

/** Loads the appraisal year with its open and launched appraisals. */
export function useCycle() {
  const of = <Row>(table: string) => useActiveRecords<Row>(table)
  const config = of<StoredYear>('appraisal_config')
  const periods = of<OpenPeriod>('appraisalperiod')
  const launched = of<LaunchedRow>('appraisal')
  const months = useMonths()
  const lists = [config, periods, launched, months]
  /** Whether an attempt has shown that the server cannot close appraisals. */
  const stayOpen = ref(false)
  return reactive({
    config,
    periods,
    launched,
    months,
    stayOpen,
    close: (id: Id) =>
      $tenant.put(path`appraisalperiod/${id}/inactivate`, {}).catch((error) => {
        // Any other error is passed on as it is, so a server that is only failing for the moment
        // does not set `stayOpen`.
        if (!isNotFound(error)) throw error
        stayOpen.value = true
        throw new FinalError(
          'Appraisals cannot be closed here. You can still change the year and its frequency.',
        )
      }),
    fetchconfig: () => Promise.all(lists.map((list) => list.readAgain())),
  })
}

const entity = () => session.text('ENTITY_ID')
/**
 * Asks the server instead of using the loaded list, so that years saved since then are found as
 * well.
 */
const readYears = async () =>
  listOf<StoredYear>(await $tenant.get(path`appraisal_config?active=true&entity_id=${entity()}`))

/**
 * Returns the steps that save a new appraisal year. The previous year is deactivated only after the new one
 * is saved, so the entity always has one. A retry continues after the last successful step, or starts again
 * if the dates have changed.
 */
export function yearSave(dates: () => YearDates, known: () => readonly StoredYear[]) {
  // An April to March year is stored with both dates in the current calendar year, so its end lies
  // before its start until `shownYear` moves it. All four steps get this function, so changed
  // dates show in each of them.
  const sends = () => ({
    ...storedYear(dates(), new Date().getFullYear()),
    created_by: session.text('USER_ID'),
    entity: entity(),
  })
  type Sent = ReturnType<typeof sends>
  const create = createOnce({
    // Only the start is compared: a year with the same start but another end also counts as found.
    find: async ({ begin_date }: Sent) =>
      (await readYears()).filter((year) => year.begin_date === begin_date),
    known,
    create: async (sent): Promise<StoredYear> =>
      (await $tenant.post('appraisal_config', { appraisalconfig: sent })).data.data,
  })
  // Kept outside the steps, so that a retry which continues with the second step still knows which
  // year to spare.
  let stored: StoredYear
  const failure = 'The appraisal year is not set up completely.'
  return resumable([
    {
      failure: 'The appraisal year was not saved.',
      sends,
      run: async (sent: Sent) => void (stored = await create(sent)),
    },
    {
      failure,
      sends,
      run: async () => {
        const former = (await readYears()).filter(({ id }) => !sameId(id, stored.id))
        const { failed } = await sendAll(former, ({ id }) =>
          $tenant.put(path`appraisal_config/${id}/inactivate`, {}),
        )
        // `sendAll` reports failures instead of throwing. The step has to throw one itself, or the
        // chain would go on with two active years.
        if (failed.length) throw failed[0]!.error
      },
    },
    {
      failure,
      sends,
      run: async ({ begin_month: months }: Sent) => {
        // This call names only the entity and could not spare a new year type, so it comes before
        // the new one is added.
        await switchOff('update_all_yeartype', { entity_id: entity() })
        await $tenant.post('yeartype', {
          year_type: { yeartype: yearType(months), months, entity: entity() },
        })
      },
    },
    {
      failure: 'The months of the appraisal year were not set up.',
      sends,
      run: () => $tenant.get('usp_appraisal_mstr_creation', { params: { entity_id: entity() } }),
    },
  ])
}

/** Closes earlier launches of the same periods, then saves the new rows. */
export async function launch(app_type: CycleFrequency, rows: readonly { appr_period: string }[]) {
  // A cycle of last year has two rows for one period. Rows for Q1 and Q1 give one request to close
  // Q1.
  const periods = [...new Set(rows.map(({ appr_period }) => appr_period))]
  const { failed } = await sendAll(periods, (period) =>
    switchOff('all_launched_closed_app_update', { period, app_type, entity_id: entity() }),
  )
  // If one period could not be closed, nothing is inserted, but the periods closed so far stay
  // closed.
  if (failed.length) throw failed[0]!.error
  await $tenant.post('appraisal_multiple_insert', {
    appraisal: rows.map((row) => ({
      ...row,
      created_by: session.text('USER_ID'),
      app_openflag: 1,
      entity: entity(),
    })),
  })
}

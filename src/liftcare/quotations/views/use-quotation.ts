import { useRouter } from 'vue-router'
import { useAgreement } from '../../schedules/use-agreement'
import { withOwnDays } from '../../schedules/visits'
import { readQuotation, type LoadedQuotation } from '../stored-quotation'

/** The quotation of a page that shows it, and a way to look at its versions. */
export function useQuotation(id: string) {
  const { agreement: quotation, ...shown } = useAgreement((lists, version) =>
    readQuotation(id, lists, version),
  )
  const router = useRouter()
  return { quotation, ...shown, goBack: () => router.push('/Quotation') }
}

/** The visits of lifts that are about to leave a quotation are counted from its first day. */
export const visitedFromStart = (quotation: LoadedQuotation): LoadedQuotation => ({
  ...quotation,
  lifts: quotation.lifts.map((lift) => ({
    ...lift,
    visit_schedule: lift.visit_schedule.map((visit) => withOwnDays({ ...visit, amc_date_add: 0 })),
  })),
})

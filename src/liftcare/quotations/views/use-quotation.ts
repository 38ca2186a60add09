import { useRouter } from 'vue-router'
import { backTo } from '@/kit/lists/visit-state'
import { useAgreement } from '../../schedules/use-agreement'
import { withOwnDays } from '../../schedules/visits'
import { readQuotation, type LoadedQuotation } from '../stored-quotation'

/** Loads the quotation that a page shows, and other versions of it. */
export function useQuotation(id: string) {
  const { agreement: quotation, ...shown } = useAgreement((lists, version) =>
    readQuotation(id, lists, version),
  )
  const router = useRouter()
  return { quotation, ...shown, goBack: () => router.push(backTo('/Quotation')) }
}

/** Dates visits from their start date, without `amc_date_add`. For pages that cancel quotations or lifts. */
export const visitedFromStart = (quotation: LoadedQuotation): LoadedQuotation => ({
  ...quotation,
  lifts: quotation.lifts.map((lift) => ({
    ...lift,
    visit_schedule: lift.visit_schedule.map((visit) => withOwnDays({ ...visit, amc_date_add: 0 })),
  })),
})

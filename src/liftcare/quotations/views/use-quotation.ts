import { shallowRef } from 'vue'
import { useRouter } from 'vue-router'
import { neededRead } from '@/kit/requests/needed-read'
import { latestOnly } from '@/kit/requests/requests'
import { readAgreementLists } from '../../schedules/stored'
import { withOwnDays } from '../../schedules/visits'
import { readQuotation, type LoadedQuotation } from '../stored-quotation'

/** The quotation of a page that shows it, and a way to look at its versions. */
export function useQuotation(id: string) {
  const quotation = shallowRef<LoadedQuotation>()
  const latest = latestOnly()
  let lists: ReturnType<typeof readAgreementLists> | undefined
  let version = 0

  const reading = neededRead(async () => {
    lists ??= readAgreementLists()
    const words = await lists.catch((error: unknown) => {
      lists = undefined
      throw error
    })
    const answer = await latest(readQuotation(id, words, version))
    if (answer) quotation.value = answer
  })

  function show(chosen: number) {
    version = chosen
    return reading.again()
  }

  const router = useRouter()
  return { quotation, reading, show, goBack: () => router.push('/Quotation') }
}

/** The visits of lifts that are about to leave a quotation are counted from its first day. */
export const visitedFromStart = (quotation: LoadedQuotation): LoadedQuotation => ({
  ...quotation,
  lifts: quotation.lifts.map((lift) => ({
    ...lift,
    visit_schedule: lift.visit_schedule.map((visit) => withOwnDays({ ...visit, amc_date_add: 0 })),
  })),
})

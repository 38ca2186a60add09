import { periodsOf, type Month } from '../../year/appraisal-year'
import type { CycleFrequency } from './launch-rows'

interface Named {
  year: string | null
  type: CycleFrequency | null
  flag: string | null
}

/** Returns the months of a period as positions in the year: "Q2" begins at 3 and ends before 6. */
function monthsOf({ type, flag }: Named, months: readonly Month[]) {
  const periods = periodsOf(type, months)
  const place = periods.findIndex(({ name }) => name === flag)
  const length = months.length / periods.length
  return { begins: place * length, ends: (place + 1) * length }
}

/** Returns an open appraisal that covers some of the same months, if there is one. */
export const clashOf = <Open extends Named>(open: readonly Open[], asked: Named, months: readonly Month[]) =>
  open.find((one) => {
    const [here, there] = [monthsOf(asked, months), monthsOf(one, months)]
    return one.year === asked.year && here.begins < there.ends && there.begins < here.ends
  })

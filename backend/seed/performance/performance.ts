/*
 * Lays the ground for appraisals: months, rating levels and the current appraisal year. The months
 * have no entity and are added once, while the second function can also be called alone to set up
 * another entity.
 */
import { toDay } from '../../engine/dates'
import type { Records } from '../../engine/records'
import { adder } from '../rows'

const MONTHS = 'January February March April May June July August September October November December'.split(
  ' ',
)

/** Adds the months, the rating levels and an appraisal year from April. */
export function seedPerformance(records: Records) {
  const add = adder(records)

  add(
    'months',
    MONTHS.map((name) => ({ name, shortname: name.slice(0, 3), entity_id: null })),
  )
  seedAppraisalYear(records)
}

/** Adds the rating levels and an appraisal year from April to one entity. */
export function seedAppraisalYear(records: Records) {
  const add = adder(records)
  // The order matters, because the seeds for KPIs and incentives treat the third level as the one
  // that meets the target.
  add('performance_rating', [
    { description: 'Below expectation', rating: '0-1' },
    { description: 'Needs improvement', rating: '1-2' },
    { description: 'Meets expectation', rating: '2-3', changeflag: 'Y' },
    { description: 'Exceeds expectation', rating: '3-4' },
    { description: 'Outstanding', rating: '4-5' },
  ])
  const now = records.now
  // January to March still belong to the year that began in the previous April. February 2025
  // gives 1 April 2024 to 31 March 2025, as months count from 0 in Date.
  const year = now.getMonth() < 3 ? now.getFullYear() - 1 : now.getFullYear()
  add('appraisal_config', [
    {
      begin_date: toDay(new Date(year, 3, 1)),
      begin_month: 'Apr',
      end_date: toDay(new Date(year + 1, 2, 31)),
      end_month: 'Mar',
    },
  ])
  add('yeartype', [{ yeartype: 'Financial', months: 'Apr' }])
  add('month_master', [{ begin_month: 'Apr' }])
}

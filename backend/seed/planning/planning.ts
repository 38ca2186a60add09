/*
 * Seeds business goals with targets and results for two years, and strategies that refer to these
 * goals. Goals come from a text table and are inserted in its order, because the strategies name
 * them by their line number, counted from 1. For each goal and year, a helper writes a target per
 * period and a result for periods that are over. Units, departments, KPIs and months must exist
 * already, while objectives and strategy groups are added here before they are looked up.
 */
import { addDays, toDay } from '../../engine/dates'
import type { Records } from '../../engine/records'
import type { Row } from '../../engine/table'
import { monthsOfYear, yearBefore, yearOf } from '../../mechanisms/performance/appraisal-year'
import { adder, addNames, idsOf } from '../rows'

/** Goal, KPIs, unit, department, type of period and target per period. */
const GOALS = `
  Win forty new service contracts | Orders won, Contracts renewed | Number | Sales | Monthly | 4
  Sell spares worth sixty lakh | Spares billed | Rupees | Service | Monthly | 500000
  Be with every stuck lift within the hour | Visits done, Call-backs | Percentage | Service | Monthly | 95
  Fewer faults that come back | Call-backs | Number | Service | Monthly | 6
  Close calls on the day they come in | Calls closed | Percentage | Service | Monthly | 90
  Orders worth five crore | Order value, Orders won | Rupees | Sales | Monthly | 4200000
  Two visits to every large customer | Visits done | Number | Sales | Monthly | 24
  Bills out by the fifth | Bills sent | Percentage | Accounts | Monthly | 98
  Nobody waits for a gear | Lifts assembled | Number | Production | Monthly | 3
  A plant without accidents | Attendance | Number | Production | Monthly | 31
  Renew nine of ten contracts | Contracts renewed | Percentage | Service | Quarterly | 90
  Bring in what is overdue | Overdue bills | Rupees | Accounts | Quarterly | 1500000
  Ten lifts a quarter | Lifts assembled | Number | Production | Quarterly | 10
  Open in two more cities | Orders won | Number | Sales | Quarterly | 1
  Train every technician on the new drives | Training hours | Number | Service | Quarterly | 12
  Fill open posts within sixty days | Attendance | Percentage | Management | Quarterly | 80
  Keep stock below ninety days | Spares billed | Number | Production | Quarterly | 90
  Ask every customer how it went | Visits done | Percentage | Service | Quarterly | 75
  Cut scrap by a tenth | Lifts assembled | Percentage | Production | Half-yearly | 5
  Check the wages against the market | Attendance | Number | Management | Half-yearly | 1
  Modernise twelve old lifts | Orders won, Order value | Number | Sales | Half-yearly | 6
  Save on power | Lifts assembled | Percentage | Production | Half-yearly | 4
  Agree on new terms with suppliers | Spares billed | Number | Accounts | Half-yearly | 5
  Safety talks in every branch | Training hours | Number | Management | Half-yearly | 8
  Grow by a fifth | Order value | Percentage | Management | Annual | 20
  Pass the audit without remarks | Bills sent | Number | Accounts | Annual | 1
  Renew the certificate for the plant | Lifts assembled | Number | Production | Annual | 1
  Put all lifts on remote watch | Visits done | Percentage | Service | Annual | 60
  Hold a day for customers | Visits done | Number | Sales | Annual | 1
  Lose nobody whom we want to keep | Attendance | Percentage | Management | Annual | 95
`

/**
 * Monthly is left out on purpose: a period without an entry here is treated as monthly and takes
 * its names from the months of the appraisal year.
 */
const PERIODS: Record<string, { months: number; letter: string }> = {
  Quarterly: { months: 3, letter: 'Q' },
  'Half-yearly': { months: 6, letter: 'H' },
  Annual: { months: 12, letter: 'Y' },
}

/** Numbers of the goals above, objective, strategy group, actions and budget. */
const STRATEGIES = `
  1, 14 | Grow revenue | New markets | A partner in Pune, A partner in Nagpur | 12,00,000
  6, 21 | Grow revenue | New markets | Offers for builders, A price list for modernising | 4,50,000
  2, 17 | Grow revenue | Better service | Vans with the twenty parts that fail most | 8,00,000
  3, 5 | Keep customers | Better service | A technician on call in each branch, Routes planned by distance | 6,00,000
  4 | Keep customers | Better service | Learn from every call-back in a weekly talk |
  11, 18 | Keep customers | Better service | Call ninety days before a contract ends | 75,000
  28 | Keep customers | Better service | Fit senders during the yearly check | 22,00,000
  10, 24 | Work safely | Lower cost | Talks on Mondays, New harnesses, A prize for the safest team | 2,10,000
  15 | Work safely | Better service | Two days in the plant for each technician | 3,00,000
  12, 8 | Grow revenue | Lower cost | Reminders by phone, Discount for paying early | 50,000
  19, 22 | Work safely | Lower cost | Newer cutters, Lights that go out by themselves | 15,00,000
  29, 7 | Keep customers | New markets | A day at the plant with lunch | 1,80,000
`

/**
 * Empty parts are kept, so a line that ends with a bar has an empty text as its last part. The
 * strategy without a budget depends on that.
 */
const linesOf = (text: string) =>
  text
    .trim()
    .split('\n')
    .map((line) => line.split('|').map((part) => part.trim()))

/** Adds goals with their targets and results, and strategies for them. */
export function seedPlanning(records: Records) {
  const add = adder(records)
  const { now, entity } = records
  // Has to run before the strategies, which find their objective and group by these names. The
  // texts must agree with those in the table.
  addNames(records, {
    objectives: 'Grow revenue, Keep customers, Work safely',
    strategys: 'New markets, Better service, Lower cost',
  })
  const idOf = (table: string, fields: Record<string, unknown>) => records.where(table, fields)[0]?.id
  const months = monthsOfYear(records, entity)
  const thisYear = yearOf(now, months)
  // Counts the months of this year that are over, since the current month stands right after them.
  // In its first month this is 0, and no goal has a result for this year.
  const begun = months.findIndex(({ monthno }) => monthno === now.getMonth() + 1)
  const percentage = idOf('uom', { name: 'Percentage' })

  const goals = linesOf(GOALS).map(([goal, kpis = '', unit, department, period = '', base], index) => {
    // The inserted row is kept, because the helper below reads its id, unit, department and
    // period.
    const row = records.insert('buisness_plan', {
      goal,
      kpi_type_id: kpis.split(', ').map((kpi_name) => idOf('tbl_kpi_additions', { kpi_name })),
      uom_id: idOf('uom', { name: unit }),
      department_id: idOf('department', { name: department, entity_id: entity }),
      period,
    })
    // Last year counts as twelve months over, so each of its periods gets a result.
    for (const year of [yearBefore(thisYear), thisYear])
      setYear(row, Number(base), year, year === thisYear ? begun : 12, index)
    return row.id
  })

  /** Adds targets for all periods of a year, and results for those that are over. */
  function setYear(
    { id, uom_id, department_id, period }: Row,
    base: number,
    year: string,
    over: number,
    seed: number,
  ) {
    const part = PERIODS[String(period)]
    // Twelve months divided by the length of a period give the number of names: Q1 to Q4, H1 and
    // H2, or only Y1.
    const names = part
      ? Array.from({ length: 12 / part.months }, (_, index) => `${part.letter}${index + 1}`)
      : months.map(({ monthname }) => monthname)
    const shared = { goal_id: id, dept_id: department_id, year, monthly: !part }
    names.forEach((month, index) => {
      const value = String(base)
      const target = records.insert('business_targets', { ...shared, month, value })
      // Compares the month in which a period ends with the months that are over. After seven
      // months, Q2 ends with month 6 and has a result, while Q3 ends with month 9 and has only its
      // target. A yearly goal gets no result before the year is complete.
      if ((index + 1) * (part?.months ?? 1) > over) return
      // Moves results between 82 and 118 percent of the target, depending only on the place of the
      // goal and of the period. The second goal has seed 1, so its first month gets 0.82 + 5 / 25
      // = 1.02, which makes 510,000 of 500,000.
      const share = 0.82 + ((seed * 5 + index * 3) % 10) / 25
      // Rounding to whole numbers means that a target of 1 is always met exactly, as both 0.82 and
      // 1.18 become 1.
      const actual = Math.round(base * share)
      // A percentage cannot exceed 100: a target of 95 with share 1.18 would otherwise give 112.
      // Targets and results are both stored as text.
      const actual_value = String(uom_id === percentage ? Math.min(actual, 100) : actual)
      // Repeats the target value beside the result and links to the target row, which is why the
      // target is inserted first.
      records.insert('business_actuals', { ...shared, month, value, actual_value, set_target_id: target.id })
    })
  }

  // Strategies are handed to the departments in turn, starting again at the first when the list
  // ends.
  const departments = idsOf(records, 'department')
  // Goal numbers start at 1, so 1 and 14 become positions 0 and 13 in the list of ids. Actions are
  // joined by bare commas, without the space of the table. Start dates are 12 days apart: the
  // first strategy began 120 days ago, the eleventh begins today and the twelfth in 12 days.
  const strategies = add(
    'set_strategys',
    linesOf(STRATEGIES).map(([places = '', objective, group, description = '', budget], index) => ({
      goal_ids: places.split(', ').map((place) => goals[Number(place) - 1]),
      objectives_id: idOf('objectives', { name: objective }),
      strategys_id: idOf('strategys', { name: group }),
      description: description.replaceAll(', ', ','),
      start_date: toDay(addDays(now, -120 + index * 12)),
      end_date: toDay(addDays(now, 60 + index * 15)),
      department_id: departments[index % departments.length],
      budget: budget || null,
    })),
  )
  // The reports belong to the first strategy and are dated 40, 25 and 10 days ago, all after its
  // start.
  add(
    'strategy_status',
    ['Two offers are in', 'The first partner has signed', 'Opening planned for next month'].map(
      (description, index) => ({
        set_strategys_id: strategies[0],
        date: toDay(addDays(now, -40 + index * 15)),
        description,
      }),
    ),
  )
}

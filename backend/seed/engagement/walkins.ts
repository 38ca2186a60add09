/*
 * Seeds one shared set of feedback questions, then five walk-ins with a transaction for each of
 * their sales lines. The inner function stores a walk-in at once and returns another function that
 * records its feedback. Calling that result is optional, and the walk-ins of today leave it out.
 * Users, employees, departments and subdivisions are looked up, so they must be seeded earlier.
 */
import { addDays, toUtcDay } from '../../engine/dates'
import type { Records } from '../../engine/records'

const QUESTIONS: [type: string, question: string, ...answers: string[]][] = [
  ['Yes or No', 'Did you find what you were looking for?', 'Yes', 'No'],
  ['Scale', 'How well were you served?', '1', '2', '3', '4', '5'],
  ['Single Choice', 'What matters most to you?', 'Design', 'Price', 'Service'],
  ['Text', 'What could we do better?', ''],
]

/** Adds walk-ins of today and of last week, with their sales lines and some feedback. */
export function seedWalkins(records: Records) {
  const now = { entity_id: records.entity, active: true }
  const userOf = (name: string) => records.where('users', { email: `${name}@acme.co` })[0]
  const department_id = records.where('department', { name: 'Sales', entity_id: records.entity })[0]?.id
  const counters = records.all('subdivision')

  // The ids are kept in the order of `QUESTIONS`, because feedback results are later matched to
  // them by position.
  const questions = QUESTIONS.map(([question_type, question, ...answers]) => {
    const { id } = records.insert('feedback_question', { ...now, question_type, question })
    for (const answer_text of answers)
      records.insert('feedback_answer', { ...now, question_id: id, question_type, answer_text })
    return { question_id: id, question_type }
  })

  function walkin(
    name: string,
    user: string,
    days: number,
    in_time: string,
    fields: object,
    lines: object[],
  ) {
    const in_date = toUtcDay(addDays(records.now, days))
    // The `!` only quiets the type check: an unknown user name makes this destructuring throw. The
    // user's branch also narrows the sellers to Sales employees of the same branch.
    const { id: created_by, branch_id } = userOf(user)!
    const sellers = records.where('employee', { department_id, branch_id })
    // `fields` comes last and can replace any default, such as `existing` or `walk_heads`.
    // `converter` is true once a single line is converted, and false for a walk-in without lines.
    const { id } = records.insert('walkins', {
      ...now,
      name,
      in_date,
      in_time,
      created_by,
      branch_id,
      existing: true,
      walk_heads: 2,
      customer_type: 'Purchase',
      about: 'Passing by',
      occasions_id: 1,
      campaigns_id: 2,
      converter: lines.some((line) => 'converted' in line && line.converted),
      ...fields,
    })
    lines.forEach((line, index) => {
      const counter = counters[index % counters.length]
      // The slice gives a list of one seller, or an empty list when there are more lines than
      // sellers.
      records.insert('walkintransactions', {
        ...now,
        walkins_id: id,
        in_date,
        in_time,
        created_by,
        booking: false,
        show_manager: [],
        subdivision_id: counter?.id,
        division_id: counter?.division_id,
        employee_id: sellers.slice(index, index + 1).map((seller) => seller.id),
        ...line,
      })
    })
    // The first result belongs to the first question and so on. Passing fewer results leaves the
    // later questions without an answer.
    return (...results: string[]) =>
      results.forEach((result, index) =>
        records.insert('feedback_answer_result', {
          ...now,
          walkins_id: id,
          date: in_date,
          result,
          ...questions[index],
        }),
      )
  }

  const sold = { converted: true, jwel_wt: '12.4', jwel_no: 'R-2041' }
  const contact = { email: 'kavya@home.co', mobile_no: '9810013001', division_id: 1, subdivision_id: 1 }
  walkin('Kavya Rao', 'asha', 0, '10:20:00', contact, [sold, { converted: false, reason: 'Design' }])
  walkin('Farid Khan', 'vikram', 0, '11:05:00', { existing: false, walk_heads: 4, division_id: 2 }, [])
  walkin('Lina Dsouza', 'meera', 0, '12:40:00', { customer_type: 'Repair', walk_heads: 1 }, [sold])
  walkin('Gopal Iyer', 'vikram', -6, '16:10:00', { division_id: 1 }, [sold])(
    'Yes',
    '5',
    'Design',
    'More chairs',
  )
  walkin('Tara Bose', 'asha', -7, '13:30:00', { existing: false, customer_type: 'Ear piercing' }, [
    { converted: false, reason: 'Price/Budget', follow_up: 'Call before the festival' },
  ])('No', '3', 'Price', 'Longer opening hours')
}

/*
 * Seeds three surveys through one inner helper that stores the survey row, then its questions,
 * then the answers to choose from, each step using the ids of the one before. The helper hands
 * back the stored row and the question ids in list order. A second helper gives each chosen user a
 * campaign, and the first campaigns of the training survey are then answered through
 * `storeAnswers`. Users must be in the records beforehand, or no campaigns come about.
 */
import { storeAnswers } from '../../calls/engagement/surveys'
import { addDays, toDay, toMoment } from '../../engine/dates'
import type { Records } from '../../engine/records'
import { adder } from '../rows'

type Question = [type: string, question: string, ...answers: string[]]

const CANTEEN: Question[] = [
  ['Single Choice', 'How often do you eat in the canteen?', 'Every day', 'Now and then', 'Never'],
  ['Multiple Choice', 'What should be offered more often?', 'Salads', 'Soups', 'Sweets'],
  ['Yes or No', 'Is the queue short enough?', 'Yes', 'No'],
  ['Scale', 'How good is the food?', '1', '2', '3', '4', '5'],
  ['Text', 'What else should the kitchen know?', '', ''],
]

const TRAINING: Question[] = [
  ['Scale', 'How useful was the safety training?', 'Not at all', 'A little', 'Very'],
  ['Yes or No', 'Would you recommend it?', 'Yes', 'No'],
  ['Text', 'What was missing?', '', ''],
]

/** Adds a survey that all sample users can answer, one with a few answers, and one in preparation. */
export function seedSurveys(records: Records) {
  const add = adder(records)
  const users = records.where('users', { entity_id: records.entity })
  // When the current entity has no users, those of all entities are asked instead.
  const asked = users.length ? users : records.all('users')
  const day = (days: number) => toDay(addDays(records.now, days))

  const survey = (fields: object, questions: Question[]) => {
    // The empty lists are defaults. `fields` is spread after them, so the `users` of a published
    // survey win.
    const [survey_id] = add('surveys', [{ department_ids: [], users: [], ...fields }])
    const ids = questions.map(([question_type, question, ...answers]) => {
      const [question_id] = add('survey_questions', [{ survey_id, question, question_type }])
      add(
        'survey_answers',
        answers.map((answer_text) => ({ survey_id, question_id, question_type, answer_text })),
      )
      return { question_id, question_type }
    })
    return { row: records.need('surveys', survey_id), questions: ids }
  }
  const published = {
    publish: true,
    flag: 'Employee',
    frequency: 'Once',
    view: true,
    users: asked.map(({ id }) => id),
  }
  const ask = (survey_id: number) =>
    asked.map(({ id, email }) =>
      records.insert('survey_campaigns', {
        survey_id,
        user_id: id,
        email,
        type: 'Employee',
        assigned_date: toMoment(addDays(records.now, -6)),
      }),
    )

  const canteen = { name: 'Canteen', type: 'General', description: 'What should change in the new year' }
  ask(survey({ ...published, ...canteen, from_date: day(-2), to_date: day(12) }, CANTEEN).row.id)

  const training = { name: 'Safety training', type: 'Feedback', description: 'The course of last week' }
  const { row, questions } = survey(
    { ...published, ...training, from_date: day(-6), to_date: day(3) },
    TRAINING,
  )
  // Each row holds one person's results in the order of `TRAINING`. They are matched to question
  // ids by position, so both lists must be reordered together.
  const given = [
    ['Very', 'Yes', 'More time to practise'],
    ['A little', 'Yes', 'An example from our own plant'],
    ['Very', 'No', ''],
  ]
  // At most three campaigns are answered here. With two users, only the first two rows of `given`
  // are used.
  ask(row.id)
    .slice(0, given.length)
    .forEach((campaign, person) => {
      const answers = questions.map((question, place) => ({ ...question, result: given[person]![place] }))
      storeAnswers(
        records,
        row,
        campaign,
        answers.filter(({ result }) => result),
      )
    })

  // Leaving out `published` and `ask` keeps this survey without users or campaigns.
  survey({ name: 'First aid', type: 'Assessment', description: '', from_date: day(5), to_date: null }, [])
}

/*
 * Sets up four checklists with their tasks and subtasks: two processes, one case and one
 * responsibility. Local helpers insert the rows and fill in shared values, while plan, slots and
 * dated supply the fields of a schedule. The users and departments must be there already, because
 * they are looked up and not created. Later seeds build on the result: the assigned work finds
 * tasks by their names, and the cases use the checklist whose templatename is case.
 */
import { addDays, toDay } from '../../engine/dates'
import type { Records } from '../../engine/records'
import type { Row } from '../../engine/table'
import { adder, idsOf } from '../rows'
import { MACHINE_ROOM, TEST_RUN } from './forms'

/** Adds a checklist of each type, with every kind of plan. */
export function seedChecklists(records: Records) {
  const add = adder(records)
  const inDays = (days: number) => toDay(addDays(records.now, days))
  // An unknown name gives 0 instead of an error, so a misspelt one would leave tasks assigned to a
  // user id that matches nobody here.
  const user = (name: string) => records.where('users', { email: `${name}@acme.co` })[0]?.id ?? 0
  const [asha, vikram, meera, imran] = ['asha', 'vikram', 'meera', 'imran'].map(user)
  const [rajesh, sunita, arjun, farah, gopal] = ['rajesh', 'sunita', 'arjun', 'farah', 'gopal'].map(user)
  // Picks departments by position in the current entity and skips the first and fourth. A change
  // in the order in which they are seeded would move these names to other departments.
  const [, service, production, , accounts] = idsOf(records, 'department')

  const measured = { calc_method: 'avg', age_variance_formula: 'Actual-Target', target_mode: 'manual' }
  // Only the first id is kept. It links the service round and its task for the machine rooms to
  // this indicator; the other two are added without being used here.
  const [visits] = add('tbl_kpi_additions', [
    {
      ...measured,
      kpi_code: 'KPI-1',
      kpi_name: 'Visits on time',
      kpi_type_id: 3,
      uom_id: 2,
      dept_list: [service],
    },
    {
      ...measured,
      kpi_code: 'KPI-2',
      kpi_name: 'Breakdowns',
      kpi_type_id: 2,
      uom_id: 1,
      dept_list: [service, production],
    },
    {
      ...measured,
      kpi_code: 'KPI-3',
      kpi_name: 'Bills paid in time',
      kpi_type_id: 1,
      uom_id: 2,
      dept_list: [accounts],
    },
  ])

  // The fields are spread last, so a checklist can replace the default industry with its own.
  const checklist = (fields: Fields) =>
    records.insert('chcklistmasters', { industry: 'Lifts and escalators', ...fields })
  /** Adds tasks in this order. They have the shared people and department unless they name their own. */
  const tasks = (owner: Row, shared: Fields, rows: Fields[]) =>
    rows.map((row, index) =>
      records.insert('chcklist_tasks', {
        checklist_id: owner.id,
        display_order: index + 1,
        subtask_status: false,
        ...shared,
        ...row,
      }),
    )
  // Takes people and department from the parent as it was inserted, unless a row names its own. It
  // therefore has to run after tasks, on a row that tasks returned.
  const subtasks = (task: Row, rows: Fields[]) => {
    // tasks stores false for each task, so the parent has to be switched over once it gets
    // subtasks.
    records.update('chcklist_tasks', task.id, { subtask_status: true })
    return rows.map((row, index) =>
      records.insert('chcklist_subtasks', {
        checklist_tasks_id: task.id,
        display_order: index + 1,
        assignes: task.assignes,
        department_list: task.department_list,
        ...row,
      }),
    )
  }

  const round = checklist({
    name: 'Lift service round',
    description: 'Everything that keeps the lifts of a building running',
    templatename: 'process',
    process_id_mutiple: [1],
    tbl_kpi_additions_id: [visits],
    ticket_category: 2,
    drive_type: 1,
    policy_type: 1,
    created_by: vikram,
  })
  // Builds parallel arrays with one element per day, each starting and ending on the same date.
  // For dated('Quarterly', 10, 100), the two slots lie 10 and 100 days after now, both from 10:00
  // to 16:00. The arrays are later matched by position, so they must keep the same length.
  const dated = (frequency: string, ...days: number[]) => ({
    frequency,
    start_date: days.map(inDays),
    end_date: days.map(inDays),
    start_time: days.map(() => '10:00'),
    end_time: days.map(() => '16:00'),
  })
  // Weekdays count from 1 for Sunday, so [2, 5] means Monday and Thursday. The seed for assigned
  // work looks up several of these tasks by their exact name and skips those it cannot find, so
  // renaming one here makes its past work vanish without an error. Only the first row is taken
  // out, because it alone gets subtasks.
  const [rooms] = tasks(round, { assignes: [imran], department_list: [service] }, [
    {
      name: 'Check the machine rooms',
      ...plan('Daily', '09:00', '10:00', { occurance: 'Once' }),
      assignes: [imran, farah],
      form_name: 'Machine room',
      form_data: MACHINE_ROOM,
      tbl_kpi_additions_id: [visits],
    },
    { name: 'Read the meters', ...slots('08:00', '12:00', '17:00'), assignes: [gopal] },
    {
      name: 'Clean the shaft pits',
      ...plan('Weekly', '10:00', '12:00', { day_of_the_week: [2, 5] }),
      assignes: [farah],
    },
    { name: 'Test the brakes', ...plan('Monthly', '11:00', '13:00', { day_of_the_month: [1, 15] }) },
    { name: 'Calibrate the load sensors', ...dated('Quarterly', 10, 100) },
    { name: 'Replace the emergency batteries', ...dated('Half Yearly', 25, 205) },
    { name: 'Show the inspector around', ...dated('Custom Date', 4, 18), assignes: [arjun, imran] },
    { name: 'Renew the operating licence', ...dated('Annual', 40), assignes: [arjun, vikram] },
    { name: 'Answer open calls', ...slots('09:00', '13:00', '17:00'), assignes: [vikram, imran] },
    {
      name: 'Walk through the workshop',
      ...plan('Daily', '08:30', '09:00', { occurance: 'Once' }),
      assignes: [vikram],
    },
    {
      name: 'Plan the routes',
      ...plan('Weekly', '14:00', '16:00', { day_of_the_week: [2, 4, 6] }),
      assignes: [vikram],
    },
    {
      name: 'Go through the service bills',
      ...plan('Monthly', '10:00', '17:00', { day_of_the_month: [10, 25] }),
      assignes: [vikram],
    },
  ]) as [Row]
  // The two halves fill the parent's hour from 09:00 to 10:00. Each needs a plan of its own, since
  // slots are made from the frequency of the subtask and not from that of the parent.
  subtasks(rooms, [
    { name: 'Look for oil under the gears', ...plan('Daily', '09:00', '09:30', { occurance: 'Once' }) },
    { name: 'Listen to the motors', ...plan('Daily', '09:30', '10:00', { occurance: 'Once' }) },
  ])

  // seedCases takes the first checklist with this templatename, so a second one of the same kind
  // placed before it would be used instead.
  const handover = checklist({
    name: 'Handover of a new lift',
    description: 'From the last test run to the first day of service',
    templatename: 'case',
    process_id_mutiple: [2],
    created_by: vikram,
  })
  // These tasks have no frequency and so get no slots; they carry a response time instead. With
  // the two subtasks added below in place of their parent, a case has five pieces of work: papers,
  // test run, two for the training, and keys. The completed sample case closes exactly five, so
  // another task here would leave it with one still open.
  const [papers, trial, training, keys] = tasks(handover, { assignes: [arjun], department_list: [service] }, [
    { name: 'Collect the papers', sla_response: 2, sla_response_timespan: 'days', dependent_on: 0 },
    {
      name: 'Make the test run',
      sla_response: 4,
      sla_response_timespan: 'hrs',
      assignes: [imran, gopal],
      form_name: 'Test run',
      form_data: TEST_RUN,
    },
    { name: 'Train the caretaker', sla_response: 90, sla_response_timespan: 'mins', assignes: [farah] },
    { name: 'Hand over the keys', sla_response: 1, sla_response_timespan: 'days', assignes: [vikram] },
  ]) as [Row, Row, Row, Row]
  // The ids exist only after the insert, so the dependencies are added by update. The test run
  // waits for the papers, and both the training and the keys wait for the test run.
  records.update('chcklist_tasks', trial.id, { dependent_on: papers.id })
  for (const { id } of [training, keys]) records.update('chcklist_tasks', id, { dependent_on: trial.id })
  // The response times of 30 and 60 minutes add up to the 90 of the parent task.
  const [call, rescue] = subtasks(training, [
    { name: 'Explain the emergency call', sla_response: 30, sla_response_timespan: 'mins' },
    { name: 'Free somebody from the cabin', sla_response: 60, sla_response_timespan: 'mins' },
  ]) as [Row, Row]
  records.update('chcklist_subtasks', rescue.id, { dependent_on: call.id })

  const closing = checklist({
    name: 'Closing the plant',
    description: 'Whoever leads the shift sees to it',
    templatename: 'responsibility',
    users_id: [rajesh, sunita],
    assignees: [rajesh, sunita],
    department_list: [production],
    created_by: rajesh,
  })
  // Day 7 is Saturday in this numbering.
  tasks(closing, { assignes: [rajesh, sunita], department_list: [production] }, [
    { name: 'Switch off the machines', ...plan('Daily', '18:00', '18:30', { occurance: 'Once' }) },
    { name: 'Lock up the store', ...plan('Weekly', '18:00', '19:00', { day_of_the_week: [7] }) },
  ])

  const books = checklist({
    name: 'Month end',
    description: 'What the accounts need before a month is closed',
    templatename: 'process',
    industry: '',
    process_id_mutiple: [3],
    created_by: asha,
  })
  // The assigned work finds some of these tasks by name as well, such as the cash book and the
  // bank statement. Tasks made with slots have start times but no end times, so the end time of
  // their slots stays undefined.
  tasks(books, { assignes: [meera], department_list: [accounts] }, [
    { name: 'Compare the bank statement', ...plan('Monthly', '10:00', '17:00', { day_of_the_month: [5] }) },
    { name: 'Remind those who owe us', ...plan('Weekly', '10:00', '12:00', { day_of_the_week: [3] }) },
    { name: 'Post the cash book', ...plan('Daily', '17:00', '18:00', { occurance: 'Once' }) },
    { name: 'Enter the receipts', ...slots('11:00', '16:00') },
    { name: 'Sign the payments', ...slots('12:00', '18:00'), assignes: [asha] },
    {
      name: 'Read the reports of the branches',
      ...plan('Weekly', '09:00', '11:00', { day_of_the_week: [2, 5] }),
      assignes: [asha],
    },
    { name: 'Talk to the auditors', ...dated('Quarterly', 6, 96), assignes: [asha, meera] },
  ])
}

/**
 * Accepts any column name, so the compiler does not catch a misspelt one. The odd spellings, such
 * as assignes and occurance, have to match what the other seeds read.
 */
type Fields = Record<string, unknown>

/** Returns a plan with the same start and end time on all its days. */
const plan = (frequency: string, start: string, end: string, days: Fields) => ({
  frequency,
  start_time: [start],
  end_time: [end],
  ...days,
})

/** Returns a plan with several times a day. */
const slots = (...start_time: string[]) => ({ frequency: 'Daily', occurance: 'Multiple', start_time })

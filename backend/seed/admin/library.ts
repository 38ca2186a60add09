/*
 * Fills the platform owner's library with sample checklists, KPIs, ticket types, meetings, roles
 * and skills, and gives a tenant a checklist adopted from it. The text lists go through one
 * parser, and their lines then become rows; checklists, KPIs and ticket types share the table
 * checklist_template and differ by product code. seedLibrary builds on rows that seedPlatform adds
 * first: industries and the Designation, Department and Function entries of admin_masters.
 * seedAdopted has to run later, because it finds one of the checklists by name, copies its tasks
 * and then changes the template, which leaves the copy a version behind.
 */
import { addDays, toDay, toMoment } from '../../engine/dates'
import type { Records } from '../../engine/records'
import type { Row } from '../../engine/table'
import { adder } from '../rows'
import { seedTemplates } from '../tasks/templates'

/** Name, type, industry, description, price and tasks. A "?" marks templates that wait for approval. */
const CHECKLISTS = `
  Opening a branch; process; 3; From the keys to the first customer; 0; Switch on the lights, Count the float, Unlock the doors
  Night round; responsibility; 3; What the guard looks at every two hours; 150; Check the fire exits, Read the meters
  Stock taking; process; 2; Counting trays against the book; 500; Close the counter, Weigh each tray, Sign the sheet
  Ward hygiene; process; 4; Daily cleaning of wards and corridors; 250; Change the linen, Wipe the rails, Empty the bins
  New employee; case; 7; Everything a newcomer needs on the first day; 0; Prepare the desk, Create the accounts, Hand over the badge
  Handing over a lift; case; 1; Papers and tests before a lift goes into service; 900; Load test, Brake test, Sign the certificate
  Monthly safety walk; process; 7; A look at ladders, cables and first aid; 0; Check the ladders, Check the cables
  ?Guest complaint; case; 3; From the first word to the last letter; 100; Listen, Write it down, Call back
  ?Closing the books; process; 7; What accounts sees to at the end of a month; 300; Collect the bills, Match the bank
`

/** Name, measure, industry, process, description and price. */
const KPIS = `
  Guests who come back; Share of all guests; 3; 2; How many book a second time within a year; 0
  Rooms ready by noon; Rooms; 3; 1; Cleaned and checked before the first arrival; 120
  Melting loss; Grams of a kilogram; 2; 1; Gold that is lost on the way through the workshop; 400
  Waiting time; Minutes; 4; 2; From the reception to the doctor; 0
  Bills paid in time; Share of all bills; 7; 3; Paid on or before the due day; 0
  Days to close the month; Working days; 7; 3; From the last day of a month to its figures; 200
  Trapped passengers; Cases in a month; 1; 1; People who had to be freed from a lift; 0
  First visit repairs; Share of all visits; 1; 1; Faults mended without a second visit; 250
  Training hours; Hours a year; 7; 2; Spent on courses by each employee; 0
  ?Energy of a floor; Units in a month; 3; 1; What a floor takes from the meter; 90
`

/** Name, service category, response and resolution in hours, description and price. */
const TICKETS = `
  Printer does not print; 1; 2; 8; Paper jams, empty toner and lost connections; 0
  New laptop; 1; 8; 48; Ordered, set up and handed over; 100
  Forgotten password; 1; 1; 2; A new one after a call back; 0
  Air conditioning; 2; 2; 12; Too warm, too cold or too loud; 0
  Broken furniture; 2; 8; 72; Chairs, desks and cupboards; 0
  Pay slip; 3; 8; 24; Missing or wrong slips; 50
  Leave balance; 3; 8; 24; Days that do not add up; 0
  ?Access card; 2; 1; 4; Lost, broken or new cards; 0
`

/** Name, law, type of company, frequency, days of notice, quorum and description. */
const MEETINGS = `
  Board meeting; Companies Act; Public; Monthly; 7; 2 directors; The directors decide on the course of the company
  Annual general meeting; Companies Act; Public; Annual; 21; 5 members; Accounts, dividend and auditors
  Audit committee; Companies Act; Public; Adhoc; 7; 2 members; Looks at the accounts before the board does
  Safety committee; Factories Act; Private; Monthly; 3; Half of the members; Workers and managers speak about accidents
`

/** Designation, function, role and version. The numbers are positions in the platform's own lists. */
const ROLES = [
  [0, 0, 'Plans the week of the whole team', 1],
  [0, 0, 'Talks to every newcomer', 1],
  [0, 0, 'Approves overtime', 2],
  [1, 1, 'Answers the telephone', 1],
  [1, 1, 'Keeps the files', 1],
] as const

/**
 * Turns a list into one [name, approval, rest] tuple per line. Approval is true unless the name
 * starts with "?", and the mark is cut off: "?Access card; 2; 1; 4; ..." gives "Access card",
 * false and ["2", "1", "4", ...]. The values stay strings, so callers convert numbers themselves.
 * The outer trim drops the line breaks at both ends of the literal, which would otherwise become
 * rows without a name.
 */
const linesOf = (text: string) =>
  text
    .trim()
    .split('\n')
    .map((line) => {
      // Fields end at a semicolon followed by a space. A description may hold commas, but that
      // pair inside it would shift the later fields by one place.
      const [name = '', ...rest] = line.trim().split('; ')
      return [name.replace('?', ''), !name.startsWith('?'), rest] as const
    })

/** Adds the platform owner's library. Some of it waits for approval, and some is new. */
export function seedLibrary(records: Records) {
  const add = adder(records)
  seedTemplates(records)
  const monthAgo = toMoment(addDays(records.now, -30))
  // Builds the price and approval fields of the checklist_template rows below. Spreading undefined
  // or false adds nothing, so a row without a version gets no version key and a row that waits for
  // approval gets no inserted_at. "150" with approval and version 1 gives amount 150, version 1
  // and a moment 30 days back. A missing price would become NaN.
  const priced = (amount: string | undefined, approval: boolean, version?: number) => ({
    currency_type: '₹',
    amount: Number(amount),
    approval,
    ...(version && { version }),
    ...(approval && { inserted_at: monthAgo }),
  })

  // The lists refer to industries by number, up to 7. seedPlatform adds four before these three,
  // which makes General the seventh of the two calls together, so a new name belongs after it, or
  // the numbers would point elsewhere.
  add('industry', [{ name: 'Retail' }, { name: 'Education' }, { name: 'General' }])
  for (const [name, approval, [template, industry, description, amount, tasks = '']] of linesOf(CHECKLISTS)) {
    // Inserted one by one, because the tasks below need the id of their template.
    const { id } = records.insert('checklist_template', {
      product_code: 'MIROVANE_CHCK',
      name,
      description,
      template,
      ...priced(amount, approval, 1),
      industry_id: Number(industry),
      industry_id_mutiple: [Number(industry)],
      kpi_process_id: [1],
    })
    // Daily times for the tasks of a template that is not a case. Tasks of a case are spread
    // without it and so carry no frequency or hours.
    const plan = { frequency: 'Daily', occurance: 'Once', start_time: ['09:00'], end_time: ['10:00'] }
    // Task names are split at a comma and a space, so a single name cannot contain that pair. A
    // line without tasks would still add one task with an empty name, since splitting an empty
    // string gives one empty part.
    add(
      'task_template',
      tasks
        .split(', ')
        .map((task) => ({
          checklist_template_id: id,
          name: task,
          description: '',
          ...(template !== 'case' && plan),
        })),
    )
  }
  // KPIs keep their name in kpi_name, so a lookup by name, like the one in seedAdopted, does not
  // match them. They pass no version to priced and therefore get no version key.
  add(
    'checklist_template',
    linesOf(KPIS).map(([kpi_name, approval, [measures, industry, process, kpi_description, amount]]) => ({
      product_code: 'MIROVANE_PMS',
      kpi_name,
      kpi_description,
      kpi_measures: measures,
      industry_id_mutiple: [Number(industry)],
      kpi_industry: Number(industry),
      kpi_process_id: [Number(process)],
      kpi_role_id: [1],
      ...priced(amount, approval),
    })),
  )
  // Response and resolution are counted in hours, as the timespan fields say: "Printer does not
  // print" gets 2 and 8. Industry and process are the same for every ticket type and are not part
  // of the list.
  add(
    'checklist_template',
    linesOf(TICKETS).map(([name, approval, [category, response, resolution, description, amount]]) => ({
      product_code: 'MIROVANE_TKT',
      name,
      description,
      service_category: Number(category),
      sl_response: Number(response),
      sl_response_timespan: 'hrs',
      sl_resolution: Number(resolution),
      sl_resolution_timespan: 'hrs',
      assign_type: false,
      industry_id_mutiple: [7],
      kpi_process_id: [2],
      ...priced(amount, approval),
    })),
  )
  // The approval flag is skipped here, so a "?" before a meeting would be cut off without any
  // effect. The notice becomes a number, while the quorum stays text such as "Half of the
  // members".
  add(
    'minutes',
    linesOf(MEETINGS).map(([name, , [law, applicable, frequency, notice_days, corrum, description]]) => ({
      name,
      law,
      applicable,
      frequency,
      notice_days: Number(notice_days),
      corrum,
      description,
      country: 'IN',
      provision: 'As the articles say',
      adoptflag: false,
      inserted_at: monthAgo,
    })),
  )

  const idsOf = (type: string) => records.where('admin_masters', { type }).map(({ id }) => id)
  // Each list holds ids in the order in which the entries come back, and ROLES picks from it by
  // position. The entries must exist by now; otherwise the ids below would be undefined.
  const [designations, departments, functions] = ['Designation', 'Department', 'Function'].map(idsOf)
  // Uses one position for both the designation and the department, so place 1 means the second of
  // each. The function is chosen separately by the caller, since skills have none.
  const placed = (place: number, version: number) => ({
    designation_id: designations![place],
    department_id: departments![place],
    version,
    industry_ids: [1, 7],
    process_ids: [2],
  })
  add(
    'admin_role_assignments',
    ROLES.map(([place, part, role_name, version]) => ({
      ...placed(place, version),
      function_id: functions![part],
      role_name,
    })),
  )
  add('admin_masters', [
    { type: 'Skills Group', name: 'Leading people' },
    { type: 'Skills Group', name: 'Tools' },
  ])
  // Skills name their group by its text, not by an id, so skills_group must match a name in the
  // rows above exactly.
  add('admin_skills', [
    { ...placed(0, 1), skills_group: 'Leading people', skills_name: 'Speaks openly about mistakes' },
    { ...placed(1, 1), skills_group: 'Tools', skills_name: 'Writes letters without help' },
  ])
}

/** Adds a checklist that a tenant adopted before its template got another task and another subtask. */
export function seedAdopted(records: Records) {
  // Without the template there is nothing to adopt, and the function ends without adding a row.
  const [template] = records.where('checklist_template', { name: 'Monthly safety walk' })
  if (!template) return
  // Read before the new task is added below, so the copy gets only the two tasks the template had
  // at adoption.
  const tasks = records.where('task_template', { checklist_template_id: template.id })
  // The id of the last task at adoption, which each copied task stores. The template needs at
  // least one task, or this line throws.
  const last = tasks.at(-1)!.id
  const checklist = records.insert('chcklistmasters', {
    name: template.name,
    description: template.description,
    templatename: template.template,
    industry: records.get('industry', 7)?.name,
    industry_id_mutiple: [7],
    created_by: records.where('users', { email: 'asha@acme.co' })[0]?.id,
    template_id: template.id,
    adopted_version: 1,
    adopted_date: toDay(addDays(records.now, -20)),
  })
  // Each copy keeps the id of the task it came from, which links it to the template. The display
  // order starts at 1.
  const copies = tasks.map((task, index): Row =>
    records.insert('chcklist_tasks', {
      checklist_id: checklist.id,
      name: task.name,
      description: '',
      display_order: index + 1,
      task_template_id: task.id,
      max_template_id: last,
      subtask_status: false,
    }),
  )
  // From here on the template moves ahead of the copy: it has version 2, while the checklist keeps
  // adopted_version 1.
  records.update('checklist_template', template.id, { version: 2 })
  records.insert('task_template', {
    checklist_template_id: template.id,
    name: 'Open the first aid box',
    description: '',
  })
  // Belongs to the template's first task, "Check the ladders", reached through the first copy. The
  // copy itself gets no subtask and keeps subtask_status false.
  records.insert('subtask_template', {
    task_template_id: copies[0]!.task_template_id,
    name: 'Feet and rungs',
    description: '',
  })
}

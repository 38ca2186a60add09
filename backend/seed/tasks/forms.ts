/*
 * Fills the store with sample forms: one record for each task that has a form, and two independent
 * forms with the same fields. Short texts are parsed into field definitions, and answers are then
 * picked from those definitions by position, so seeding gives the same values for the same rows.
 * Tasks, their assigned copies and the users must already be in the store, because they are looked
 * up here and not created.
 */
import { addDays, toDay } from '../../engine/dates'
import type { Records } from '../../engine/records'
import type { Row } from '../../engine/table'

type Field = Record<'field_name' | 'field_type' | 'optional_or_mad', string> & Record<string, unknown>

/** Reads a field from a string with its name, type and choices. A star marks a mandatory field. */
function field(text: string): Field {
  // "Noise* | List | None,Some,Loud" gives the name "Noise", the type "List", the option list
  // "None,Some,Loud" and optional_or_mad "1". The separator includes its spaces, and the choices
  // stay one comma-separated string.
  const [name = '', field_type = '', choices = null] = text.split(' | ')
  return {
    field_name: name.replace('*', ''),
    field_type,
    option_list: field_type === 'List' ? choices : null,
    yes_no: field_type === 'Yes/No' ? 'Yes,No' : null,
    uom_name: null,
    optional_or_mad: name.endsWith('*') ? '1' : '0',
    ipval: '',
  }
}

const ofTask = (...texts: string[]) => texts.map((text) => ({ ...field(text), invertform_radio: false }))

/** A form with a field of each type. */
export const MACHINE_ROOM = ofTask(
  'Temperature* | Numeric',
  'Noise* | List | None,Some,Loud',
  'Oil refilled | Yes/No',
  'Last cleaned on | Date',
  'Remarks | Text',
)

export const TEST_RUN = ofTask(
  'Load in kg* | Numeric',
  'Stops level with the floors* | Yes/No',
  'Remarks | Text',
)

/**
 * Ids follow the order of the texts, starting at 1. `line` relies on this: it fills the field with
 * id 1 from BUILDINGS, so Building has to stay first.
 */
const INSPECTION = [
  'Building* | Text',
  'Passengers | Numeric',
  'Inspected on* | Date',
  'State* | List | Good,Worn,Broken',
  'Certificate on the wall | Yes/No',
].map((text, index) => ({ id: index + 1, ...field(text), date_menu: '' }))

/** Adds forms of tasks with their answers, and independent forms, one of them with many entries. */
export function seedForms(records: Records) {
  for (const task of records.all('chcklist_tasks').filter(({ form_name }) => form_name)) {
    const { form_name, checklist_id } = task
    records.insert('form_maintenance', { form_name, checklist_id, checklist_tasks_id: task.id })
    for (const table of ['assigned_tasks', 'casebased_tasks']) {
      // Only completed work gets answers. The index restarts for each task and table, so the first
      // completed row of each has the answers of index 0.
      const done = records.where(table, { checklist_tasks_id: task.id, status: 'completed' })
      for (const [index, { id }] of done.entries())
        records.update(table, id, { completed_form_data: answers(task.form_data as Field[], index) })
    }
  }

  const user = (name: string) => records.where('users', { email: `${name}@acme.co` })[0]
  const [asha, vikram, meera, imran] = ['asha', 'vikram', 'meera', 'imran'].map(user)
  const form = { form_type: 'Master', form_data: INSPECTION }
  // The hundred entries alternate between the two people who are also the form's users.
  records.insert('form_maintenance', {
    ...form,
    form_name: 'Yearly inspections',
    description: 'What the inspector has found in each building',
    created_by: asha?.id,
    users: [vikram?.id, imran?.id],
    completed_form_data: Array.from({ length: 100 }, (_, index) => line(records, index, [vikram, imran])),
  })
  records.insert('form_maintenance', {
    ...form,
    form_name: 'Visits of the insurer',
    description: '',
    created_by: vikram?.id,
    users: [asha?.id, meera?.id],
    completed_form_data: [],
  })
}

const SAMPLES: Record<string, string[]> = {
  Numeric: ['31', '28', '450', '36'],
  Date: ['2026-01-12', '2026-02-09', '2026-02-23'],
  Text: ['', 'Nothing to report', 'The lamp should be changed'],
}

/**
 * Splits the stored strings into arrays, as [options, yes/no]. A missing or empty one becomes
 * null, which lets `answerTo` skip it with `find(Boolean)`.
 */
const choices = ({ option_list, yes_no }: Field) =>
  [option_list, yes_no].map((text) => (text ? String(text).split(',') : null))

function answerTo(one: Field, index: number): string {
  const values = choices(one).find(Boolean) ?? SAMPLES[one.field_type] ?? ['']
  // The index wraps around, so any count of entries works: a Numeric field at index 5 takes 5 % 4
  // = 1, which is "28". A type without samples falls back to an empty answer, so the list has at
  // least one value.
  return values[index % values.length]!
}

/** Returns the answers to a task's form. Every third time, the form was filled in twice. */
function answers(fields: Field[], index: number) {
  const entry = (place: number) => ({
    form_data: fields.map((one) => {
      const [option_list, yes_no] = choices(one)
      return { ...one, option_list, yes_no, ipval: answerTo(one, place), date_menu: '' }
    }),
  })
  // Index 2 gives the entries for 2 and 3, so the two differ wherever a field has more than one
  // value to pick from.
  return index % 3 === 2 ? [entry(index), entry(index + 1)] : [entry(index)]
}

const BUILDINGS = ['Sunrise Towers', 'Lakeview Hospital', 'City Mall', 'Green Park', 'Harbour Office']

/** Returns an entry of an independent form, with the values by the ids of its fields. */
function line(records: Records, index: number, people: (Row | undefined)[]) {
  const cells = INSPECTION.map((one) => {
    const { id, field_type, optional_or_mad } = one
    const [option_list, yes_no] = choices(one)
    // Index 7 gives 7 % 5 = 2, "City Mall". Below, a Numeric answer is stored as a number under
    // the plain id but stays text under the key with the index.
    const typed = id === 1 ? BUILDINGS[index % BUILDINGS.length] : answerTo(one, index)
    return {
      [id]: field_type === 'Numeric' ? Number(typed) : typed,
      [`${id}_${index}`]: typed,
      [`${id}_field_type`]: field_type,
      [`${id}_option_list`]: option_list,
      [`${id}_optional_or_mad`]: optional_or_mad,
      [`${id}_yes_no`]: yes_no,
      [`${id}_date_menu`]: '',
      [`${id}_id`]: `${id}_0`,
    }
  })
  // Every key in a cell starts with its field's id, so merging the cells into one flat object
  // loses nothing. Ten entries share a day: 0 to 9 fall ten days before the current date of the
  // records, and 90 to 99 one day before it.
  return {
    ...Object.assign({}, ...cells),
    updated_by: people[index % people.length]?.name,
    updated_at: toDay(addDays(records.now, Math.floor(index / 10) - 10)),
    updated_time: '10:15:00',
  }
}

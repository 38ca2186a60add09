/*
 * Stores three sample checklist templates as rows in three linked tables: template, task and
 * subtask. Each parent is inserted before its children, because they need the id that the insert
 * returns.
 */
import type { Records } from '../../engine/records'

/** Templates by type. Each line has a task and, after a colon, its subtasks. */
const TEMPLATES = {
  process: {
    name: 'Weekly care of a lift',
    description: 'What a technician looks at in every building',
    tasks: `Clean the door tracks: Car door, Landing doors
      Check the emergency light
      Grease the guide rails: Upper half, Lower half`,
  },
  case: {
    name: 'Complaint of a customer',
    description: 'From the first call to the letter of thanks',
    tasks: `Call the customer back
      Find the cause: Ask the technician, Read the log book
      Write to the customer`,
  },
  responsibility: {
    name: 'Closing time',
    description: 'What the last one in the building sees to',
    tasks: `Switch off the lights
      Lock the doors`,
  },
}

/** Adds templates that tenants can copy into their own checklists. */
export function seedTemplates(records: Records) {
  // The key, such as "process", is stored as the type of the template.
  for (const [template, { name, description, tasks }] of Object.entries(TEMPLATES)) {
    const checklist = records.insert('checklist_template', {
      product_code: 'MIROVANE_CHCK',
      name,
      description,
      template,
      version: '1',
      industry_id: 1,
      industry_id_mutiple: [1],
      process_id: 1,
      kpi_process_id: [1],
      approval: true,
    })
    // Trimming removes the indentation that the multi-line strings carry into each line. "Clean
    // the door tracks: Car door, Landing doors" becomes one task with two subtasks.
    for (const line of tasks.split('\n')) {
      const [task = '', subtasks] = line.trim().split(': ')
      const { id: task_template_id } = records.insert('task_template', {
        checklist_template_id: checklist.id,
        name: task,
        description: '',
      })
      // A line without ": " leaves `subtasks` undefined, so the task gets none.
      for (const subtask of subtasks?.split(', ') ?? [])
        records.insert('subtask_template', { task_template_id, name: subtask, description: '' })
    }
  }
}

import type { Records } from '../../engine/records'

/** Events that send emails and reminders, or escalate late work. */
const SCENARIOS = {
  ES001: 'Task not completed in time',
  ES002: 'User added, activated or inactivated',
  ES003: 'Weekly summary',
  ES004: 'Task assigned',
  ES009: 'Ticket not closed in time',
  ES010: 'Visit not confirmed',
}

/** Two levels: half an hour and two hours after the work was due. */
const LEVELS = [
  { trigger_mins: '30', mins_hrs: 'Minutes', reporting_authority: '', others: '' },
  { trigger_mins: '2', mins_hrs: 'Hours', reporting_authority: '', others: '' },
]

export function seedRules(records: Records) {
  for (const [code, name] of Object.entries(SCENARIOS)) {
    const scenario = records.insert('scenarios', { code, name, entity_id: null })
    // This scenario has not been set up yet.
    if (code === 'ES010') continue
    const escalates = code === 'ES001' || code === 'ES009'
    records.insert('esclation', {
      scenarios_id: scenario.id,
      entity_id: null,
      mail_config: true,
      department_ids: [],
      users: [],
      esclation_config: escalates,
      esclation_lvl: escalates ? LEVELS.length : 0,
      esclation_details: escalates ? LEVELS : [],
    })
  }
}

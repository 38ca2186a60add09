import type { Id } from '@/kit/values/ids'
import type { EscalationLevel } from './escalation-rows'
import { isOn } from '@/kit/values/switches'
import type { EscalationSetUp } from './scenario'

/** A level as it is saved. Its last two fields are not used, and are sent back unchanged. */
export interface LevelRow extends EscalationLevel {
  reporting_authority: unknown
  others: unknown
}

export interface StoredSetUp extends EscalationSetUp {
  id: Id
  scenarios_name: string
  scenarios_code: string
  department_ids: Id[] | null
  esclation_lvl: number | null
  esclation_details: LevelRow[] | null
}

export interface SetUp {
  mails: boolean
  escalates: boolean
  /** The number of levels that was chosen. Before that, the form shows one level. */
  count: number | null
  levels: LevelRow[]
}

type Code = string | null | undefined

export const canEscalate = (code: Code) => code === 'ES001' || code === 'ES009'
export const canExempt = (code: Code) => code !== 'ES002' && code !== 'ES003'

/** For late tasks, an email is sent whenever a task is closed, late or not. */
export const mailsText = (code: Code) =>
  code === 'ES001' ? 'Send emails whenever a task is closed' : 'Send emails'

/** Whether emails are sent as long as a scenario has no set-up. */
export const sendsAtFirst = (code: Code) => code === 'ES001' || code === 'ES002'

export const blankLevels = (count: number): LevelRow[] =>
  Array.from({ length: count }, () => ({
    trigger_mins: '',
    mins_hrs: '',
    reporting_authority: '',
    others: '',
  }))

export const blankSetUp = (): SetUp => ({
  mails: false,
  escalates: false,
  count: null,
  levels: blankLevels(1),
})

export const setUpOf = (stored: StoredSetUp): SetUp => ({
  mails: isOn(stored.mail_config),
  escalates: isOn(stored.esclation_config),
  count: stored.esclation_lvl,
  levels: stored.esclation_details ?? [],
})

/** Returns the fields to save. Switches are sent as text, and only scenarios that escalate have levels. */
export const setUpFields = (code: Code, { mails, escalates, count, levels }: SetUp) => ({
  mail_config: String(mails),
  ...(canEscalate(code)
    ? { esclation_config: String(escalates), esclation_lvl: count, esclation_details: levels }
    : {}),
})

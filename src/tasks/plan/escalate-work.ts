import { $tenant } from '@/frame/requests/http'
import type { Origin } from '@/frame/session/origin'
import { foundOrNone, ifFound } from '@/kit/requests/rejections'
import { sendEach } from '@/kit/requests/send-all'
import { groupByFirst } from '@/kit/values/groups'
import { sameId, toIds, type Id } from '@/kit/values/ids'
import { isOn } from '@/kit/values/switches'
import { readSetUp } from '@/late-work/escalation/scenario'
import type { AssignmentKind } from './assignment-kinds'
import { clearAlerts } from './clear-alerts'
import type { Occurrence } from './occurrence'
import { triggerRows, type OccurrenceTimes } from './triggers'
import type { BegunWork } from './work'
import { isOf, workOf } from './work-of'

/**
 * Saves who is alerted if the work is late. Returns whether emails about the new work may follow, which
 * depends on the set-up of task escalation.
 */
export async function escalate(
  begun: readonly BegunWork[],
  { escalates, triggerEntity, mails }: AssignmentKind,
  line: ReadonlyMap<string, Id | null>,
  { entity, user }: Origin,
): Promise<boolean> {
  const setUp = await readSetUp('ES001', entity)
  if (!setUp) return setUp === null && mails === 'all but those left out'
  if (!isOn(setUp.esclation_config)) return true

  const occurrence =
    escalates === 'from the occurrence' && begun[0]
      ? await firstOccurrence(begun[0], { entity, user })
      : undefined
  const rule = { levels: setUp.esclation_details ?? [], exempt: setUp.users }
  const signed = { created_by: user, entity_id: triggerEntity ? entity : undefined }
  const escalating = groupByFirst(begun, ({ person }) => person)
    .flat()
    .map((one) => ({ ...one, rows: triggerRows(one, rule, line, occurrence) }))
    .filter(({ rows }) => rows.length > 0)
  if (escalating.length === 0) return true
  // Clear alerts left by an earlier assignment or a lost response: people would be alerted twice.
  await sendEach(escalating, ({ work, person }) => clearAlerts(work, person))
  const trigger = escalating.flatMap(({ rows }) => rows.map((row) => ({ ...row, ...signed })))
  await $tenant.post('esclationtriggerbulk', { trigger })
  return true
}

/**
 * Returns the first occurrence that a person has been given, if the user may see it. It comes from the
 * person's own work, because the list of the subtask contains no start times.
 */
async function firstOccurrence({ work, person, due }: BegunWork, origin: Origin) {
  const occurrences = await foundOrNone(workOf(person, origin, due.start_date))
  const isTimed = (row: Occurrence): row is Occurrence & OccurrenceTimes =>
    Boolean(row.start_date && row.start_time)
  return occurrences.filter(isOf(work)).find(isTimed)
}

/** Notifies people of their work by email. A retry skips those who have already been notified. */
export async function mailPeople(
  begun: readonly BegunWork[],
  { of, mails }: AssignmentKind,
  notified: Id[],
  { entity, user }: Origin,
) {
  const setUp = await readSetUp('ES004', entity)
  if (!setUp || !isOn(setUp.mail_config)) return
  const leftOut = [...notified, ...(mails === 'all but those left out' ? toIds(setUp.users) : [])]
  const due = begun.filter(({ person }) => !leftOut.some((id) => sameId(id, person)))
  await sendEach(due, async ({ work, person }) => {
    const params = {
      chckid: work.checklist,
      user_id: person,
      last_id: work.subtask ?? work.task,
      flags: of,
      loggedid: user,
    }
    // A 404 means that there is no one to notify.
    await ifFound($tenant.get('send_mail_assign_tasks/mail', { params }))
    notified.push(person)
  })
}

import { toMoment } from '../engine/dates'
import type { Records } from '../engine/records'

/** Notes a mail instead of sending it; an administrator reads the outbox under "mails". */
export function writeMail(
  records: Records,
  mail: { kind: string; to: unknown[]; parameters?: Record<string, unknown>; record?: unknown },
) {
  records.insert('mails', { ...mail, sent_at: toMoment(records.now) })
}

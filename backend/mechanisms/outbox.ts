import { toMoment } from '../engine/dates'
import type { Records } from '../engine/records'

// Nothing leaves this machine: mails and pushes are noted, and an administrator reads them under "mails" and "pushes".

export function writeMail(
  records: Records,
  mail: { kind: string; to: unknown[]; parameters?: Record<string, unknown>; record?: unknown },
) {
  records.insert('mails', { ...mail, sent_at: toMoment(records.now) })
}

export function writePush(records: Records, push: { device_token: unknown; title: unknown; body: unknown }) {
  records.insert('pushes', { ...push, sent_at: toMoment(records.now) })
}

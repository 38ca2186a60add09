import { toMoment } from '../engine/dates'
import type { Records } from '../engine/records'
import type { Keeper } from '../engine/store'

// Nothing leaves this machine: emails and push messages are saved in tables that administrators can read.

export function writeMail(
  records: Records,
  mail: { kind: string; to: unknown[]; parameters?: Record<string, unknown>; record?: unknown },
) {
  records.insert('mails', { ...mail, sent_at: toMoment(records.now) })
}

/** Prints new emails in the log as well, because codes and first passwords are sent by email. */
export const announceMails = (keeper: Keeper, log: (line: string) => void): Keeper => ({
  ...keeper,
  save(changes) {
    keeper.save(changes)
    for (const { table, row } of changes) {
      if (table !== 'mails' || !row) continue
      const parameters = Object.entries(row.parameters ?? {}).map((parameter) => parameter.join(' '))
      log([`Mail to ${row.to}: ${row.kind}`, ...parameters].join(', '))
    }
  },
})

export function writePush(records: Records, push: { device_token: unknown; title: unknown; body: unknown }) {
  records.insert('pushes', { ...push, sent_at: toMoment(records.now) })
}

/*
 * Saves, finds and inactivates the sales lines of a walk-in. `lineSaver` decides once whether it
 * adds a line at a counter or edits a saved one, and the function it returns keeps what has been
 * stored between attempts. New lines go through `createOnce`, which can look them up in the day's
 * report, and edits go through `sharedLine`. Keep one saver for as long as a form is open, since a
 * new one has no memory of earlier attempts.
 */
import { syncReportRows } from '@/analytics/report-sync'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { readRows, type ListedRows } from '@/kit/lists/listed-rows'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { sharedForm, stillListed } from '@/kit/requests/shared-record'
import { sameValues, matchingRows, sameId, type Id } from '@/kit/values/ids'
import type { Walkin } from '../walkin'
import { lineBody, toLineForm, type Counter, type SalesLine, type SalesLineForm } from './sales-line'

type Saved = Pick<SalesLine, 'id' | 'converted'>

export const linesOf = (walkin: Id) => ({
  active: true,
  walkins_id: walkin,
  entity_id: session.text('ENTITY_ID'),
})

/** Finds the sales lines of a walk-in in the report for that day, at one counter or at all of them. */
export async function reportedLines({ id, in_date }: Walkin, counter?: Counter) {
  // Both ends of the range are the day of the walk-in. Without a counter, the words 'Div' and
  // 'Subdiv' take the place of the ids.
  const params = {
    from_date: in_date,
    to_date: in_date,
    div: counter?.division_id ?? 'Div',
    subdiv: counter?.id ?? 'Subdiv',
    empname: 'Empname',
    convet: 'Convet',
    branch: 'branch',
    entity_id: session.text('ENTITY_ID'),
  }
  const lines = listOf<SalesLine>(await $tenant.get('getwalkintransactions/filter', { params }))
  // The request does not name the walk-in, so lines of other visitors on that day have to be
  // dropped here.
  return lines.filter(({ walkins_id }) => sameId(walkins_id, id))
}

/**
 * Returns the form of a saved line. No call loads a single line, so it is found among those of its walk-in.
 */
function sharedLine(walkin: Id, line: SalesLine) {
  const readLines = async () =>
    matchingRows(listOf<SalesLine>(await $tenant.get('walkintransactions', { params: linesOf(walkin) })), {
      walkins_id: walkin,
    })
  // Fails with this message if the line is no longer among the active ones of its walk-in.
  const read = () => stillListed(readLines, line, 'Someone else has inactivated this sales line.')
  return sharedForm({ read, formOf: toLineForm, others: 'other details' }, line)
}

/**
 * Returns a function that saves a sales line and, after a sale, marks the walk-in as converted. Retries do
 * not send again what is saved.
 */
export function lineSaver(walkin: Walkin, at: Counter | SalesLine, lines: ListedRows<SalesLine>) {
  const user = session.text('USER_ID')
  const entity = session.text('ENTITY_ID')
  // Only an object with both fields is a counter and leads to a new line. Anything else is taken
  // for a saved line.
  const counter = 'division_id' in at && 'name' in at ? at : null
  let saved: Saved | undefined
  let written = ''

  const send = async (ask: Promise<{ data: { data: Saved } }>) => (await ask).data.data
  const change = (id: Id, body: object) =>
    send($tenant.put(path`walkintransactions/${id}`, { walkintransaction: { updated_by: user, ...body } }))

  const shared = counter ? undefined : sharedLine(walkin.id, at as SalesLine)
  let changed: Saved | undefined
  const create = createOnce({
    find: async (sent: SalesLineForm): Promise<Saved[]> =>
      (await reportedLines(walkin, counter!)).filter((line) =>
        sameValues(line, sent, 'jwel_wt', 'comments', 'follow_up'),
      ),
    // Equal lines may exist already, as a visitor can buy twice at one counter. The listed rows
    // are therefore given as known.
    known: () => readRows(lines),
    create: (sent) =>
      send(
        $tenant.post('walkintransactions', {
          walkintransaction: {
            subdivision_id: counter?.id,
            division_id: counter?.division_id,
            created_by: user,
            ...lineBody(sent, walkin.id, entity, { in_time: sent.in_time, in_date: walkin.in_date }),
          },
        }),
      ),
    change: async ({ id }, sent) => (changed = await change(id, lineBody(sent, walkin.id, entity))),
  })

  async function store(form: SalesLineForm): Promise<Saved> {
    // Sends `line`, not `form`, because it also holds what others have changed in the meantime.
    if (shared) return shared.change(form, (line) => change(at.id, lineBody(line, walkin.id, entity)))
    const record = await create(form)
    // The answer to a change is newer than the record first created, so its `converted` counts.
    return changed ?? record
  }

  return async (form: SalesLineForm) => {
    const text = JSON.stringify(lineBody(form, walkin.id, entity))
    if (text !== written) {
      saved = await store(form)
      // Set only after `store` has succeeded, so a failed attempt is sent again.
      written = text
      syncReportRows('Walkin', walkin.id)
    }
    // Runs even if the line was not sent again. A retry can thus mark the walk-in when only this
    // request failed before.
    if (Number(saved?.converted))
      await $tenant.put(path`/walkins/${walkin.id}`, { walkin: { converter: true } })
  }
}

export async function inactivateLine(walkin: Id, line: Id) {
  await $tenant.put(path`walkintransactions/${line}`, { walkintransaction: { active: false } })
  syncReportRows('Walkin', walkin, true)
}

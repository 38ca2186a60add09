/*
 * Turns a meeting into blocks for printing: a heading, a list of facts, then one heading and table
 * for each type of minutes that occurs. The tables follow the order of `minuteTypes`, not the
 * order in which the items were written. Ids of people are resolved to names against the given
 * users.
 */
import type { NamedRecord } from '@/frame/requests/record-list'
import { shownDate, timeOfText } from '@/kit/values/dates'
import type { PaperBlock } from '@/kit/paper/blocks'
import { toIds, type Id } from '@/kit/values/ids'
import { minuteTypes, type Meeting } from './meeting'

/**
 * Returns the printed document of a meeting: its date and place, the participants, and the minutes by type.
 */
export function meetingDocument(meeting: Meeting, users: readonly NamedRecord[]) {
  const namesOf = (ids: Id[] | null | undefined) => {
    // Ids are compared as text, so 5 and "5" match. The names come in the order of `users`, and an
    // id without a user is left out.
    const wanted = toIds(ids).map(String)
    return users
      .filter(({ id }) => wanted.includes(String(id)))
      .map(({ name }) => name)
      .join(', ')
  }
  const date = shownDate(meeting.date)
  const kinds = minuteTypes.flatMap((kind): PaperBlock[] => {
    // An item whose type is still null matches no kind and is therefore not printed.
    const rows = (meeting.minutes || []).filter(({ minutes_type }) => minutes_type === kind)
    if (!rows.length) return []
    const isAction = kind === 'Action'
    // The same condition adds the two headings here and the two cells below, so that rows and
    // columns stay equally long.
    const people = isAction ? [{ text: 'Person in charge' }, { text: 'Assigned to' }] : []
    return [
      { heading: kind },
      {
        columns: [{ text: 'Code' }, { text: 'Minutes', grow: 4 }, ...people],
        rows: rows.map((minute) => [
          minute.meeting_code,
          minute.minutes,
          ...(isAction ? [namesOf(minute.person_inchargeList), namesOf(minute.assigned_toList)] : []),
        ]),
      },
    ]
  })
  const blocks: PaperBlock[] = [
    { heading: meeting.name ?? 'Meeting' },
    {
      facts: [
        ['Date', [date, timeOfText(meeting.time)].filter(Boolean).join(' ')],
        ['Frequency', meeting.frequency ?? ''],
        ['Venue', meeting.venue ?? ''],
        ['Mode', [meeting.mode, meeting.mode_links].filter(Boolean).join(', ')],
        ['Participants Invited', namesOf(meeting.user_ids)],
        ['Participants Attended', namesOf(meeting.attended_by)],
        ['Description', meeting.description ?? ''],
      ],
    },
    ...kinds,
  ]
  return { name: [meeting.name ?? 'Meeting', date].filter(Boolean).join(' '), blocks }
}

/*
 * Provides the options for the lines of the bulk edit. Five lists depend only on the entity and
 * are created at once, while those of sub-departments and sub-channels are created when a line
 * first needs them. `offered` picks between the two kinds.
 */
import { useRecordList } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import type { ListedRows } from '@/kit/lists/listed-rows'
import { path } from '@/kit/requests/path'
import { toId, type Id } from '@/kit/values/ids'
import type { ListName } from './bulk-fields'
import type { BulkLine } from './bulk-lines'

interface Option {
  id: Id
  name: string
}
const toRow = ({ id, name }: Option): Option => ({ id: toId(id)!, name })

const ofEntity = (address: string) => {
  const params = { active: true, entity_id: session.text('ENTITY_ID') }
  return useRecordList<Option>(address, { params, toRow })
}

/** Returns a function that creates one list for each choice. Lines with the same choice share a list. */
function listsBy<Choice extends Id | null | Id[]>(create: (choice: Choice) => ListedRows<Option>) {
  const lists = new Map<string, ListedRows<Option>>()
  return function listFor(choice: Choice) {
    // An array becomes its ids joined by commas: [2, 5] gives "2,5" and [5, 2] another list. No
    // department gives "null", so such lines share a list too.
    const key = String(choice)
    const list = lists.get(key) ?? create(choice)
    lists.set(key, list)
    return list
  }
}

/** Loads the options of the bulk edit. */
export function useBulkLists() {
  const lists = {
    branch: ofEntity('branch'),
    department: ofEntity('department'),
    designation: ofEntity('designation'),
    channel: ofEntity('channel'),
    category: ofEntity('category'),
  }
  const subdepartmentsOf = listsBy((department: Id | null) =>
    useRecordList<Option>(department ? path`subdepartment/${department}/getbydepartment` : '', {
      waitsFor: 'Choose a department first',
      toRow,
    }),
  )
  const subchannelsOf = listsBy((channel: Id[]) =>
    useRecordList<Option>(channel.length ? 'getsubchnlbychannels' : '', {
      waitsFor: 'Choose a channel first',
      params: { ch_id: [...channel] },
      toRow,
    }),
  )

  return {
    subchannelsOf,
    /** Returns what a line can choose in a field. */
    offered(list: ListName, { department, channel }: BulkLine) {
      // These two depend on the line, so they are handled before the lookup in `lists`, which has
      // no entry for them.
      if (list === 'subdepartment') return subdepartmentsOf(department)
      return list === 'subchannel' ? subchannelsOf(channel) : lists[list]
    },
  }
}

import { computed, reactive } from 'vue'
import { useRecordList } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import { path } from '@/kit/requests/path'
import { toId, type Id } from '@/kit/values/ids'
import type { ListName } from './bulk-fields'
import type { BulkLine } from './bulk-lines'

interface Option {
  id: Id
  name: string
}
const toOption = ({ id, name }: Option): Option => ({ id: toId(id)!, name })

const ofEntity = (address: string) => {
  const params = { active: true, entity_id: session.text('ENTITY_ID') }
  return useRecordList<Option>(address, { params, toRow: toOption })
}

/**
 * Loads the options of the bulk edit. All lines share one list of sub-departments and one of sub-channels.
 */
export function useBulkLists() {
  /** The department and the channels for which the shared lists were last loaded. */
  const asked = reactive<Pick<BulkLine, 'department' | 'channel'>>({ department: null, channel: [] })

  /** All sub-departments and sub-channels loaded so far, to name what the other lines have chosen. */
  const known = {
    subdepartment: reactive(new Map<Id, Option>()),
    subchannel: reactive(new Map<Id, Option>()),
  }
  const remembered = (list: keyof typeof known) => (row: Option) => {
    const option = toOption(row)
    known[list].set(option.id, option)
    return option
  }

  const lists = {
    branch: ofEntity('branch'),
    department: ofEntity('department'),
    designation: ofEntity('designation'),
    channel: ofEntity('channel'),
    category: ofEntity('category'),
    subdepartment: useRecordList<Option>(
      () => (asked.department ? path`subdepartment/${asked.department}/getbydepartment` : ''),
      { waitsFor: 'Choose a department first', toRow: remembered('subdepartment') },
    ),
    subchannel: useRecordList<Option>(() => (asked.channel.length ? 'getsubchnlbychannels' : ''), {
      waitsFor: 'Choose a channel first',
      params: () => ({ ch_id: asked.channel }),
      toRow: remembered('subchannel'),
    }),
  }
  /** Sub-channels of all channels loaded so far. */
  const grown = computed(() => ({ ...lists.subchannel, rows: [...known.subchannel.values()] }))

  /** Loads the sub-departments or the sub-channels for a line. */
  async function follow({ department, channel }: BulkLine, field: keyof BulkLine) {
    if (field === 'department' && department) {
      asked.department = department
      await lists.subdepartment.readAgain()
    }
    if (field === 'channel' && channel.length) {
      asked.channel = channel
      await lists.subchannel.readAgain()
    }
  }

  /**
   * Loads the names of the sub-departments and sub-channels in the lines. Lines with the same department or
   * channels share a request.
   */
  async function readNames(lines: readonly BulkLine[]) {
    const oneOfEach = (value: (line: BulkLine) => unknown) =>
      new Map(lines.map((line) => [value(line), line])).values()
    for (const line of oneOfEach(({ department }) => department)) await follow(line, 'department')
    for (const line of oneOfEach(({ channel }) => channel.join())) await follow(line, 'channel')
  }

  return {
    offered: (list: ListName) => (list === 'subchannel' ? grown.value : lists[list]),
    former: (list: ListName) => (list === 'subdepartment' ? [...known.subdepartment.values()] : undefined),
    follow,
    readNames,
  }
}

import type { AxiosInstance } from 'axios'
import { computed } from 'vue'
import { useRecordList } from '@/frame/record-list'
import { isBlank } from '@/kit/values/ids'

/** Names records by their ids, for lists whose rows hold nothing else of them. */
export function useNames(address: string, client: AxiosInstance) {
  const list = useRecordList(address, { client })
  const names = computed(() => new Map(list.rows.map(({ id, name }) => [String(id), name])))
  return (id: unknown) => {
    if (isBlank(id)) return ''
    return names.value.get(String(id)) ?? (list.failed ? 'Could not be read' : '')
  }
}

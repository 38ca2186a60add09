import type { AxiosInstance } from 'axios'
import { computed } from 'vue'
import { useRecordList } from '@/frame/requests/record-list'
import { isBlank } from '@/kit/values/ids'

/** Returns a function that finds the name of a record by its id, for lists that hold only the id. */
export function useNames(client: AxiosInstance, ...addresses: string[]) {
  const lists = addresses.map((address) => useRecordList(address, { client }))
  const names = computed(
    () => new Map(lists.flatMap(({ rows }) => rows.map(({ id, name }) => [String(id), name]))),
  )
  return (id: unknown) => {
    if (isBlank(id)) return ''
    return names.value.get(String(id)) ?? (lists.some(({ failed }) => failed) ? 'Could not be loaded' : '')
  }
}

import { computed, reactive, type Ref } from 'vue'
import { $tenant } from '@/frame/requests/http'
import type { NamedRecord } from '@/frame/requests/record-list'
import { useTeam } from '@/frame/people/use-team'
import { emptyIfMissing, useListedRows, type ListAnswer, type ListedRows } from '@/kit/lists/listed-rows'
import { listOf } from '@/kit/requests/list-of'
import { readOnce } from '@/kit/requests/read-once'
import type { Id } from '@/kit/values/ids'

const askMembers = (departments: Id[]) =>
  emptyIfMissing(
    $tenant.get<{ data: NamedRecord[] }>('users_gets/department?active=true', {
      params: { dept_id: departments },
    }),
  )

const idsOf = (people: readonly { id: Id }[]) => people.map(({ id }) => id)

export const membersOf = async (department: Id) => idsOf(listOf<NamedRecord>(await askMembers([department])))

/** Loads the people whose work the user sees: their team, and the members of the chosen departments. */
export function usePeople(departments: Readonly<Ref<Id[]>>) {
  const team = useTeam({ everywhere: true })

  const { show, ...listed } = useListedRows<NamedRecord>('Members of the departments')
  const noMembers = { data: { data: [] } }
  let askChosen: () => Promise<ListAnswer<NamedRecord>>

  function readMembers() {
    const ids = departments.value
    askChosen = readOnce(async () => (ids.length ? askMembers(ids) : noMembers))
    return show(askChosen())
  }
  void readMembers()

  /** Returns a function that loads all members of the departments that are chosen now. */
  function membersOfChosen() {
    const ask = askChosen
    return async () => idsOf(listOf<NamedRecord>(await ask()))
  }

  const strangers = computed(() => {
    const known = new Set(team.ids.value.map(String))
    return idsOf(listed.rows.value).filter((id) => !known.has(String(id)))
  })

  return {
    members: reactive({ ...listed, readAgain: readMembers }) as ListedRows<NamedRecord>,
    /** Members who do not report to the user. They cannot be chosen one by one. */
    strangers,
    readTeam: team.read,
    membersOfChosen,
  }
}

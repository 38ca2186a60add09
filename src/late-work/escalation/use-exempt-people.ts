import { reactive, ref, watch } from 'vue'
import type { Id } from '@/kit/values/ids'
import { usePeopleOf } from '@/people/by-department/people-of'

/**
 * For whom a scenario does not hold: people of some departments. Newly chosen departments bring all their people along;
 * those are chosen as soon as it is known who they are.
 */
export function useExemptPeople() {
  const departments = ref<Id[]>([])
  const users = ref<Id[]>([])
  const members = usePeopleOf(departments)

  const awaited = ref(false)
  watch(
    () => members.count,
    (count) => {
      if (!awaited.value || count === undefined) return
      users.value = members.rows.map(({ id }) => id)
      awaited.value = false
    },
    { flush: 'sync' },
  )

  let keeps = false
  /** The next change of departments adds or takes them all at once, and the people stay as they are. */
  const keepPeople = () => (keeps = true)

  function choose(ids: Id[]) {
    departments.value = ids
    if (!keeps || ids.length === 0) {
      users.value = []
      awaited.value = ids.length > 0
    }
    keeps = false
    return members.readAgain()
  }

  /** Takes a stored choice over as it is. */
  function load(storedDepartments: Id[], storedUsers: Id[]) {
    departments.value = storedDepartments
    users.value = storedUsers
    return members.readAgain()
  }

  return reactive({ departments, users, members, awaited, keepPeople, choose, load })
}

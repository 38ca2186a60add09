import { reactive, ref, watch } from 'vue'
import type { Id } from '@/kit/values/ids'
import { usePeopleOf } from '@/people/by-department/people-of'

/**
 * Holds the people that a scenario does not apply to, and their departments. Choosing departments also
 * chooses all their people, as soon as these are loaded.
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
  /** Keeps the chosen people if the next change selects all departments. */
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

  /** Takes over a saved choice unchanged. */
  function load(storedDepartments: Id[], storedUsers: Id[]) {
    departments.value = storedDepartments
    users.value = storedUsers
    return members.readAgain()
  }

  return reactive({ departments, users, members, awaited, keepPeople, choose, load })
}

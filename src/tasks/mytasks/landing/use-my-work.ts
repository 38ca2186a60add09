import { computed, reactive, ref, toRefs } from 'vue'
import { mayLeave } from '@/kit/forms/leaving'
import type { Id } from '@/kit/values/ids'
import { useNow } from '@/kit/values/use-now'
import { isClosed } from '../../plan/occurrence'
import { readFirstDate } from '../items/first-date'
import { useTeamWork } from '../items/use-team-work'
import { dayLists, type DayFilter } from './day-lists'

/** The open work of the signed-in user, or of somebody who reports to him, in the lists of the day. */
export function useMyWork() {
  // Somebody else's oldest work can be older than one's own.
  const work = useTeamWork(readFirstDate)
  const { lists } = work
  const now = useNow()
  const filter = ref<DayFilter | null>('7')

  /** Whenever the lists are asked for, the next week is shown first. */
  function read() {
    filter.value = '7'
    return work.read()
  }

  async function showUser(user: Id | null) {
    if (user === null || !(await mayLeave())) return
    work.shownUser = user
    await read()
  }

  const listed = computed(() => ({
    tasks: lists.tasks.rows,
    cases: lists.cases.rows,
    tickets: lists.tickets.rows,
  }))

  return reactive({
    ...toRefs(work),
    read,
    showUser,
    filter,
    showDays: (days: DayFilter | null) => void (filter.value = days),
    days: computed(() => dayLists(listed.value, filter.value, now.value)),
    /** Open tasks, also those that a colleague has handed over: what many can be settled of at once. */
    openTasks: computed(() => lists.tasks.rows.filter(({ Status }) => !isClosed(Status))),
  })
}

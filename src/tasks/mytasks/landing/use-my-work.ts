import { computed, reactive, ref, toRefs } from 'vue'
import { screen_auth } from '@/frame/session/rights'
import { session } from '@/frame/session/session'
import { mayLeave } from '@/kit/forms/leaving'
import type { Id } from '@/kit/values/ids'
import { useNow } from '@/kit/values/use-now'
import { readFirstDate } from '../items/first-date'
import { isOpenOf } from '../items/task-item'
import { useTeamWork } from '../items/use-team-work'
import { dayLists, type DayFilter } from './day-lists'

/** Loads the open work of the user or of someone who reports to them, in the lists of the day. */
export function useMyWork() {
  // The first day is loaded for each user: the work of others may be older than the user's own.
  const work = useTeamWork(readFirstDate, { visits: screen_auth('SCN_VISITS', 'landing') })
  const { lists } = work
  const now = useNow()
  const filter = ref<DayFilter | null>('7')

  /** Reloads the lists and shows the next seven days again. */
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
    /** The open tasks, including those that a colleague has handed over. Many can be closed at once. */
    openTasks: computed(() => lists.tasks.rows.filter(isOpenOf(session.text('USER_ID')))),
  })
}

import { computed, reactive, ref, shallowRef } from 'vue'
import { getReportingTo } from '@/frame/screen-functions'
import { session } from '@/frame/session'
import { logFailure } from '@/kit/requests/log'
import { latestOnly } from '@/kit/requests/requests'
import { sameId, type Id } from '@/kit/values/ids'
import { useNow } from '@/kit/values/use-now'
import { useVisitState } from '@/kit/lists/visit-state'
import { readFirstDate } from '../items/first-date'
import { readSurroundings, type Surroundings } from '../items/surroundings'
import { useWorkLists } from '../items/work-lists'
import { dayLists, type DayFilter } from './day-lists'

/** The open work of the signed-in user, or of somebody who reports to him. */
export function useMyWork() {
  const me = session.number('USER_ID')!
  const lists = useWorkLists({ tickets: true, cases: true })
  const now = useNow()
  const filter = useVisitState<DayFilter | null>('days', () => '7')
  const shownUser = useVisitState<Id>('user', () => me)
  /** Whose work is on the screen: it follows once that has been read. */
  const listedUser = ref<Id>(shownUser.value)
  const surroundings = shallowRef<Surroundings>({
    users: [],
    daysOff: { dates: new Set(), weekdays: new Set() },
  })
  const isReady = ref(false)
  const failed = ref(false)

  const firstDate = latestOnly()

  async function read() {
    failed.value = false
    const user = shownUser.value
    let from: string | undefined
    try {
      // Somebody else's oldest work can be older than one's own.
      from = await firstDate(readFirstDate(user))
    } catch (error) {
      logFailure('First date of the work', error)
      failed.value = true
      return
    }
    if (!from || !(await lists.load({ user, from })) || lists.tasks.failed) return
    listedUser.value = user
  }

  const team = computed(() => {
    const ids = new Set(getReportingTo(surroundings.value.users, me))
    return surroundings.value.users.filter(({ id }) => ids.has(Number(id)))
  })

  const work = computed(() => ({
    tasks: lists.tasks.rows,
    cases: lists.cases.rows,
    tickets: lists.tickets.rows,
  }))

  void readSurroundings().then((answer) => {
    surroundings.value = answer
    isReady.value = true
  })
  void read()

  return reactive({
    lists,
    read,
    filter,
    showDays: (days: DayFilter | null) => void (filter.value = days),
    shownUser,
    listedUser,
    /** Nobody works in the place of another user. */
    isOwn: computed(() => sameId(listedUser.value, me)),
    team,
    surroundings,
    /** Work is closed only once the days off and the people are known. */
    isReady,
    failed: computed(() => failed.value || lists.tasks.failed),
    isRead: computed(() => lists.tasks.count !== undefined),
    days: computed(() => dayLists(work.value, filter.value, now.value)),
    /** Open tasks: what many can be settled of at once. */
    openTasks: computed(() => lists.tasks.rows.filter(({ Status }) => Status === 'assigned')),
  })
}

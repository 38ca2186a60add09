import { computed, reactive, ref, shallowRef } from 'vue'
import { getReportingTo } from '@/frame/people/team'
import { session } from '@/frame/session/session'
import { useVisitState } from '@/kit/lists/visit-state'
import { logFailure } from '@/kit/requests/log'
import { sameId, type Id } from '@/kit/values/ids'
import { readSurroundings, type Surroundings } from './surroundings'
import { useWorkLists } from './work-lists'

/** The work of the signed-in user, or of somebody who reports to him: from a first day on, or all there ever was. */
export function useTeamWork(readFrom: (user: Id) => Promise<string | null> = () => Promise.resolve(null)) {
  const me = session.number('USER_ID')!
  const lists = useWorkLists({ tickets: true, cases: true })
  const shownUser = useVisitState<Id>('user', () => me)
  /** Whose work is on the screen: it follows once that has been read. */
  const listedUser = computed(() => lists.listedUser.value ?? shownUser.value)
  const surroundings = shallowRef<Surroundings>({
    users: [],
    daysOff: { dates: new Set(), weekdays: new Set() },
  })
  const isReady = ref(false)
  const failed = ref(false)

  /** The first day is asked for once for each user that is shown. */
  let span: { user: Id; from: string | null } | undefined

  async function read() {
    failed.value = false
    const user = shownUser.value
    try {
      const asked = span?.user === user ? span : { user, from: await readFrom(user) }
      // Somebody else may have been chosen meanwhile.
      if (shownUser.value === user) await lists.load((span = asked))
    } catch (error) {
      logFailure('First date of the work', error)
      failed.value = shownUser.value === user
    }
  }

  const team = computed(() => {
    const ids = new Set(getReportingTo(surroundings.value.users, me))
    return surroundings.value.users.filter(({ id }) => ids.has(Number(id)))
  })

  void readSurroundings().then((answer) => {
    surroundings.value = answer
    isReady.value = true
  })
  void read()

  return reactive({
    lists,
    read,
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
  })
}

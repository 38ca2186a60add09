import { computed, reactive, ref, shallowRef } from 'vue'
import { getReportingTo } from '@/frame/people/team'
import { session } from '@/frame/session/session'
import { useVisitState } from '@/kit/lists/visit-state'
import { logFailure } from '@/kit/requests/log'
import { sameId, type Id } from '@/kit/values/ids'
import { readSurroundings, type Surroundings } from './surroundings'
import { useWorkLists } from './work-lists'

/**
 * Loads the work of the user or of someone who reports to them, either all of it or from a certain day on.
 */
export function useTeamWork(
  readFrom: (user: Id) => Promise<string | null> = () => Promise.resolve(null),
  { visits = false } = {},
) {
  const me = session.number('USER_ID')!
  const lists = useWorkLists({ tickets: true, cases: true, visits })
  const shownUser = useVisitState<Id>('user', () => me)
  /** The user whose work is on the screen. It changes only after that work has been loaded. */
  const listedUser = computed(() => lists.listedUser.value ?? shownUser.value)
  const surroundings = shallowRef<Surroundings>({
    users: [],
    daysOff: { dates: new Set(), weekdays: new Set() },
  })
  const isReady = ref(false)
  const failed = ref(false)

  /** The first day, which is loaded again if a different user is chosen, or the user returns to the page. */
  let span: { user: Id; from: string | null } | undefined

  async function read() {
    failed.value = false
    const user = shownUser.value
    try {
      const asked = span?.user === user ? span : { user, from: await readFrom(user) }
      // A different user may have been chosen in the meantime.
      if (shownUser.value === user) await lists.load((span = asked))
    } catch (error) {
      logFailure('First date of the work', error)
      failed.value = shownUser.value === user
    }
  }

  /**
   * Reloads the work when the user returns. Late work that was handed over since may be older than the rest.
   */
  const refresh = () =>
    lists.refresh(async () => {
      const user = shownUser.value
      const from = await readFrom(user).catch((error) => logFailure('First date of the work', error))
      if (from !== undefined && shownUser.value === user) span = { user, from }
      await read()
    })

  const team = computed(() => {
    const ids = new Set(getReportingTo(surroundings.value.users, me))
    return surroundings.value.users.filter(({ id }) => ids.has(Number(id)))
  })

  async function readAround() {
    surroundings.value = await readSurroundings()
    isReady.value = true
  }
  void readAround()
  void read()

  return reactive({
    lists,
    read,
    refresh,
    readAround,
    shownUser,
    listedUser,
    /** Whether the user sees their own work. The work of others cannot be changed. */
    isOwn: computed(() => sameId(listedUser.value, me)),
    team,
    surroundings,
    /** Whether the days off and the users are loaded. Without them, no work can be closed. */
    isReady,
    lacksDaysOff: computed(() => surroundings.value.lacksDaysOff),
    failed: computed(() => failed.value || lists.tasks.failed),
    isRead: computed(() => lists.tasks.count !== undefined),
  })
}

import { onScopeDispose, ref, type Ref } from 'vue'

interface KeptState {
  value: Ref
  inUse: boolean
}

/** The state of the pages visited so far, by visit and by name. */
const visits = new Map<string, Map<string, KeptState>>()

const currentVisit = (): string | undefined => history.state?.visit

/** The last visit to each page, by its address. */
const lastVisits = new Map<string, string>()

/**
 * Returns the id of this visit. It belongs to an entry in the browser's history, so "Back" and "Forward" lead
 * to the same visit again.
 */
function enterVisit(): string {
  const visit = currentVisit() ?? `${performance.timeOrigin} ${visits.size}`
  if (!currentVisit()) history.replaceState({ ...history.state, visit }, '')
  lastVisits.set(location.pathname + location.search, visit)
  return visit
}

/**
 * Returns state that is restored when the user goes back to its page: the open tab, the search, the order,
 * the filters. `backTo` restores it as well. After any other link, or a reload, it starts with `first()`.
 */
export function useVisitState<State>(name: string, first: () => State): Ref<State> {
  const visit = enterVisit()
  const states = visits.get(visit) ?? new Map<string, KeptState>()
  visits.set(visit, states)

  // Lists with the same name on one page are identified by their order.
  let key = name
  while (states.get(key)?.inUse) key += '+'
  const state = states.get(key) ?? { value: ref(first()), inUse: true }
  state.inUse = true
  states.set(key, state)

  onScopeDispose(() => {
    state.inUse = false
    // Closed while its page stays open, such as a list in a dialog: it starts afresh the next time.
    if (currentVisit() === visit) states.delete(key)
  })
  return state.value as Ref<State>
}

/**
 * Returns the address of the page that opened this one. A detour to another page passes it on as `opener`, because
 * `back` is then the detour.
 */
export const openerOfPage = (): string | undefined => history.state?.opener ?? history.state?.back

/** Returns a link to a list that restores its tab and filters, if the current page was opened from there. */
export const backTo = (path: string) => ({
  path,
  state: { visit: openerOfPage() === path ? lastVisits.get(path) : undefined },
})

/** Discards the state of a page, so that going back to it does not restore it. */
export const forgetVisit = (path: string) => visits.get(lastVisits.get(path) ?? '')?.clear()

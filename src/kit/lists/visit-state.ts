import { onScopeDispose, ref, type Ref } from 'vue'

interface KeptState {
  value: Ref
  inUse: boolean
}

/** What the pages visited so far were left with, by the visit and the name of the state. */
const visits = new Map<string, Map<string, KeptState>>()

const currentVisit = (): string | undefined => history.state?.visit

/** The last visit to each page, by its address. */
const lastVisits = new Map<string, string>()

/** A page belongs to its entry in the browser's history: only back and forward lead to the same one again. */
function enterVisit(): string {
  const visit = currentVisit() ?? `${performance.timeOrigin} ${visits.size}`
  if (!currentVisit()) history.replaceState({ ...history.state, visit }, '')
  lastVisits.set(location.pathname + location.search, visit)
  return visit
}

/**
 * State of a page that the browser's back finds as it was left: the open tab, the search, the order, the filters.
 * `backTo` does the same for a page that leads back. Any other way starts afresh, and so does a reload.
 */
export function useVisitState<State>(name: string, first: () => State): Ref<State> {
  const visit = enterVisit()
  const states = visits.get(visit) ?? new Map<string, KeptState>()
  visits.set(visit, states)

  // Lists of one name on a page are told apart by their order.
  let key = name
  while (states.get(key)?.inUse) key += '+'
  const state = states.get(key) ?? { value: ref(first()), inUse: true }
  state.inUse = true
  states.set(key, state)

  onScopeDispose(() => {
    state.inUse = false
    // Closed while its page stays open, such as a list in a dialog: the next opening is a new one.
    if (currentVisit() === visit) states.delete(key)
  })
  return state.value as Ref<State>
}

/** Leads to a list as it was left, with its tab and filters, if the open page was opened from there; else it starts afresh. */
export const backTo = (path: string) => ({
  path,
  state: { visit: history.state?.back === path ? lastVisits.get(path) : undefined },
})

/** Forgets how a page was left, so that going back to it starts afresh. */
export const forgetVisit = (path: string) => visits.get(lastVisits.get(path) ?? '')?.clear()

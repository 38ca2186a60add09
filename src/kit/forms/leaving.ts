import { inject, onBeforeUnmount, onMounted, provide, shallowRef, type InjectionKey } from 'vue'
import {
  isNavigationFailure,
  NavigationFailureType,
  type NavigationFailure,
  type RouteLocationNormalized,
  type RouteLocationRaw,
  type Router,
} from 'vue-router'
import { reloadWithEntries } from '../dialogs/history-entries'
import { forgetVisit } from '../lists/visit-state'

type IsChanged = () => boolean
type Forms = Set<IsChanged>

/** The open forms. Each function returns whether its form has unsaved changes. */
const forms: Forms = new Set()
const FORMS_AROUND: InjectionKey<Forms> = Symbol('forms around')

const isAnyChanged = () => [...forms].some((isChanged) => isChanged())

/** Makes the browser ask, in its own words, before it reloads or closes the page. */
function keepPage(event: BeforeUnloadEvent) {
  if (!isAnyChanged()) return
  event.preventDefault()
  // For Chrome before version 119.
  event.returnValue = true
}

/** Asks before the user leaves the page, in whatever way, while there are unsaved changes. */
export function askBeforeLeaving(isChanged: IsChanged): void {
  const around = inject(FORMS_AROUND, forms)
  onMounted(() => {
    around.add(isChanged)
    window.addEventListener('beforeunload', keepPage)
  })
  onBeforeUnmount(() => {
    around.delete(isChanged)
    if (forms.size === 0) window.removeEventListener('beforeunload', keepPage)
  })
}

/**
 * Returns a function that checks a component, such as a dialog, for unsaved changes: its own, and those of
 * the forms inside it. The page counts them too.
 */
export function useFormsInside(isOpen: () => boolean, isSelfChanged: IsChanged): IsChanged {
  const inside: Forms = new Set([isSelfChanged])
  const isChanged = () => isOpen() && [...inside].some((isFormChanged) => isFormChanged())
  askBeforeLeaving(isChanged)
  provide(FORMS_AROUND, inside)
  return isChanged
}

/** Like `useFormsInside`, for a part of the page that is always open and has no changes of its own. */
export const useChangesInside = (): IsChanged =>
  useFormsInside(
    () => true,
    () => false,
  )

/** Answers the question whether to leave; null while no question is open. */
export const answerLeaving = shallowRef<((leave: boolean) => void) | null>(null)

let asked: { isChanged: IsChanged; answer: Promise<boolean> } | null = null

/** Returns whether the page, or a part of it, may be left. If there are unsaved changes, the user decides. */
export async function mayLeave(isChanged = isAnyChanged): Promise<boolean> {
  if (!isChanged()) return true
  asked ??= {
    isChanged,
    answer: new Promise<boolean>((resolve) => (answerLeaving.value = resolve)).finally(() => {
      answerLeaving.value = null
      asked = null
    }),
  }
  return asked.answer
}

/**
 * If the user is being asked whether to leave, and everything has been saved since, lets them leave. Returns
 * whether it did.
 */
export function leaveIfSaved(): boolean {
  if (!asked || asked.isChanged()) return false
  answerLeaving.value?.(true)
  return true
}

/** Whether a form is in a dialog, or in another part of the page that can be left on its own. */
export const isInDialog = () => inject(FORMS_AROUND, forms) !== forms

/** Whether `router.push` or `router.back` is being called by a saved form that ends its page. */
let endsStored = false

/** Whether a form has been saved and the next page is still loading. */
let isEnding = false
export const isPageEnding = () => isEnding
/** Lets forms be saved again. Call it when the next page has opened or can no longer open. */
export const unlockForms = () => void (isEnding = false)

/**
 * Continues after a form has been saved. If the user is being asked whether to leave the page, and no unsaved
 * changes are left, they go where they wanted instead. A question about closing the dialog is dropped,
 * because `goOn` closes it.
 */
export function leaveSavedForm(goOn: () => unknown, endsPage: boolean): void {
  if (asked && !asked.isChanged()) {
    const leavesPage = asked.isChanged === isAnyChanged
    answerLeaving.value?.(leavesPage)
    if (leavesPage) return
  }
  endsStored = endsPage
  try {
    goOn()
  } finally {
    endsStored = false
  }
}

/** Discards all unsaved changes without a question, because the page is about to be left. */
export const dropChanges = () => forms.clear()

/**
 * Leaves a page whose parts are saved one by one. Returns false if the user stays because of unsaved changes.
 */
export async function leaveSavedPage(goOn: () => unknown): Promise<boolean> {
  if (!(await mayLeave())) return false
  dropChanges()
  leaveSavedForm(goOn, true)
  return true
}

/** Reloads the page without asking about unsaved changes. Call `mayLeave` first. */
export function reloadPage() {
  dropChanges()
  void reloadWithEntries()
}

/** Returns what identifies the screen of an address: its path, and its prop `key` if it has one. */
function screenOf(address: RouteLocationNormalized): string {
  const properties = address.matched.at(-1)?.props.default
  const { key = '' } = typeof properties === 'function' ? properties(address) : {}
  return `${address.path} ${key}`
}

const isBehind = (router: Router, to: RouteLocationRaw) =>
  router.options.history.state.back === router.resolve(to).fullPath

/**
 * Goes back to the previous page. Its tab, filters etc. are only restored if `to` asks for it, as with any
 * other link.
 */
function returnTo(router: Router, to: RouteLocationRaw) {
  if (typeof to === 'string' || !to.state?.visit) forgetVisit(router.resolve(to).fullPath)
  return new Promise<NavigationFailure | void>((resolve) => {
    const stop = router.afterEach((_to, _from, failure) => {
      stop()
      // The router restores the scroll position first.
      if (!failure) setTimeout(() => scrollTo({ top: 0 }))
      resolve(failure ?? undefined)
    })
    router.back()
  })
}

/** Asks about unsaved changes last, when the next page has loaded and nothing else prevents leaving. */
export function guardForms(router: Router): void {
  // "Back" would open the saved form again, but empty. So the next page replaces it in the history, or the
  // browser goes back if the next page is the previous one.
  const { push, back } = router
  router.back = () => {
    isEnding ||= endsStored
    back()
  }
  router.push = (to) => {
    if (!endsStored) return push(to)
    isEnding = true
    return isBehind(router, to) ? returnTo(router, to) : router.replace(to)
  }

  // In tests, the previous router may have been dropped while its next page was loading.
  unlockForms()
  router.onError(unlockForms)

  const place = () => Number(router.options.history.state.position)
  let placeOfPage = place()
  let hasAgreed = false
  router.afterEach((_to, _from, failure) => {
    hasAgreed = false
    // A cancelled navigation means that the user has opened another page, which is still loading.
    if (!isNavigationFailure(failure, NavigationFailureType.cancelled)) unlockForms()
    if (!failure) placeOfPage = place()
  })

  router.beforeResolve((to, from) => {
    if (hasAgreed || !isAnyChanged() || screenOf(to) === screenOf(from)) return true
    const steps = place() - placeOfPage
    if (!steps) return mayLeave()
    // The browser has already gone back or forward. Returning false undoes that while the user is asked.
    void mayLeave().then((leaves) => {
      if (!leaves) return
      hasAgreed = true
      // The question has its own entry in the history, which has removed the pages ahead.
      if (steps > 0) void push(to.fullPath)
      else router.go(steps)
    })
    return false
  })
}

import { inject, onBeforeUnmount, onMounted, provide, shallowRef, type InjectionKey } from 'vue'
import type { NavigationFailure, RouteLocationNormalized, RouteLocationRaw, Router } from 'vue-router'
import { forgetVisit } from '../lists/visit-state'

type IsChanged = () => boolean
type Forms = Set<IsChanged>

/** The forms that are open, each able to tell whether it holds something that is not stored. */
const forms: Forms = new Set()
const FORMS_AROUND: InjectionKey<Forms> = Symbol('forms around')

const isAnyChanged = () => [...forms].some((isChanged) => isChanged())

/** The browser asks in its own words before it reloads or closes the page. */
const keepPage = (event: BeforeUnloadEvent) => isAnyChanged() && event.preventDefault()

/** Has the user asked before the page is left, in whatever way, while something on it is not stored. */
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
 * Whether something is not stored in the forms inside a component, such as a dialog, or in what it holds itself. Its page
 * counts them as well.
 */
export function useFormsInside(isOpen: () => boolean, isSelfChanged: IsChanged): IsChanged {
  const inside: Forms = new Set([isSelfChanged])
  const isChanged = () => isOpen() && [...inside].some((isFormChanged) => isFormChanged())
  askBeforeLeaving(isChanged)
  provide(FORMS_AROUND, inside)
  return isChanged
}

/** Answers the question that is being asked; null while there is none. */
export const answerLeaving = shallowRef<((leave: boolean) => void) | null>(null)

let asked: { isChanged: IsChanged; answer: Promise<boolean> } | null = null

/** Whether the page, or a part of it, may be left: at once when everything there is stored, else as the user says. */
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

/** Lets the user go who is being asked, once everything is stored after all; answers whether there was one. */
export function leaveIfSaved(): boolean {
  if (!asked || asked.isChanged()) return false
  answerLeaving.value?.(true)
  return true
}

/** Whether a form lies over the page, not on it. */
export const isInDialog = () => inject(FORMS_AROUND, forms) !== forms

/** While its host says where to go next: whether the page in view ends with a stored form. */
let endsStored = false

/** Goes on from a stored form. Whoever is leaving the page goes there instead; a dialog is closed by who opened it. */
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

/** Gives up what is not stored: the page is about to go, and nobody is asked any more. */
export const dropChanges = () => forms.clear()

/** Goes on from a page that has been stored in parts; answers false to a user who stays for what is not stored yet. */
export async function leaveSavedPage(goOn: () => unknown): Promise<boolean> {
  if (!(await mayLeave())) return false
  dropChanges()
  leaveSavedForm(goOn, true)
  return true
}

/** Loads the page anew where its user knows that this comes next. */
export function reloadPage() {
  dropChanges()
  location.reload()
}

/** What tells the screen of an address from others: its path, and the `key` among its properties if it names one. */
function screenOf(address: RouteLocationNormalized): string {
  const properties = address.matched.at(-1)?.props.default
  const { key = '' } = typeof properties === 'function' ? properties(address) : {}
  return `${address.path} ${key}`
}

const isBehind = (router: Router, to: RouteLocationRaw) =>
  router.options.history.state.back === router.resolve(to).fullPath

/** Goes back to the page behind, which is as it was left only if that is asked for, as on any other way there. */
function returnTo(router: Router, to: RouteLocationRaw) {
  if (typeof to === 'string' || !to.state?.visit) forgetVisit(router.resolve(to).fullPath)
  return new Promise<NavigationFailure | void>((resolve) => {
    const stop = router.afterEach((_to, _from, failure) => {
      stop()
      // The router goes first to where the page was scrolled.
      if (!failure) setTimeout(() => scrollTo({ top: 0 }))
      resolve(failure ?? undefined)
    })
    router.back()
  })
}

/** Asks last, when the next page is there and nothing else keeps the user here. */
export function guardForms(router: Router): void {
  // "Back" would open a stored form once more, and empty: the next page takes its place, unless it is the one behind.
  const { push } = router
  router.push = (to) => {
    if (!endsStored) return push(to)
    return isBehind(router, to) ? returnTo(router, to) : router.replace(to)
  }

  const place = () => Number(router.options.history.state.position)
  let placeOfPage = place()
  let hasAgreed = false
  router.afterEach((_to, _from, failure) => {
    hasAgreed = false
    if (!failure) placeOfPage = place()
  })

  router.beforeResolve((to, from) => {
    if (hasAgreed || !isAnyChanged() || screenOf(to) === screenOf(from)) return true
    const steps = place() - placeOfPage
    if (!steps) return mayLeave()
    // The browser has gone back already. It returns to the page while its user is asked, and another "back" is to stay.
    void mayLeave().then((leaves) => {
      if (!leaves) return
      hasAgreed = true
      router.go(steps)
    })
    return false
  })
}

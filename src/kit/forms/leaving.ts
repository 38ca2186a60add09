import { onBeforeUnmount, onMounted, shallowRef } from 'vue'
import type { Router } from 'vue-router'

type IsChanged = () => boolean

/** The forms that are open, each able to tell whether it holds something that is not stored. */
const forms = new Set<IsChanged>()

const isAnyChanged = () => [...forms].some((isChanged) => isChanged())

/** The browser asks in its own words before it reloads or closes the page. */
const keepPage = (event: BeforeUnloadEvent) => isAnyChanged() && event.preventDefault()

/** Has the user asked before the page is left, in whatever way, while something on it is not stored. */
export function askBeforeLeaving(isChanged: IsChanged): void {
  onMounted(() => {
    forms.add(isChanged)
    window.addEventListener('beforeunload', keepPage)
  })
  onBeforeUnmount(() => {
    forms.delete(isChanged)
    if (forms.size === 0) window.removeEventListener('beforeunload', keepPage)
  })
}

/** Answers the question that is being asked; null while there is none. */
export const answerLeaving = shallowRef<((leave: boolean) => void) | null>(null)

let asked: Promise<boolean> | null = null

/** Whether the page may be left: at once when everything is stored, else as the user says. */
export async function mayLeave(): Promise<boolean> {
  if (!isAnyChanged()) return true
  asked ??= new Promise<boolean>((resolve) => (answerLeaving.value = resolve)).finally(() => {
    answerLeaving.value = null
    asked = null
  })
  return asked
}

/**
 * Lets the user go who is being asked, once everything is stored after all; answers whether there was one. Whoever has
 * stored it need not lead elsewhere then.
 */
export function letGo(): boolean {
  if (!answerLeaving.value || isAnyChanged()) return false
  answerLeaving.value(true)
  return true
}

/** Gives up what is not stored: the page is about to go, and nobody is asked any more. */
export const dropChanges = () => forms.clear()

/** Loads the page anew where its user knows that this comes next. */
export function reloadPage() {
  dropChanges()
  location.reload()
}

/** Asks last, when the next page is there and nothing else keeps the user here. */
export const guardForms = (router: Router) =>
  router.beforeResolve((to, from) => to.path === from.path || mayLeave())

import { nextTick, onBeforeUnmount, onMounted, watch, type Ref } from 'vue'
import type { VForm } from 'vuetify/components'
import { isTouch } from '../look/touch'

/** Matches fields in which the user can enter something. */
export const FIELD = ':is(input, textarea):not([type="hidden"], [type="file"], [readonly], :disabled)'
export const TEXT_FIELD = `${FIELD}:not([role="combobox"])`

export const focusFirstField = (element: Element | null | undefined, options?: FocusOptions): void =>
  element?.querySelector<HTMLElement>(FIELD)?.focus(options)

/**
 * Focuses the first field of a form that a button has just opened, without scrolling. Not on touch screens, where the
 * keyboard would cover the page.
 */
export async function enterOpened(element: () => Element | null | undefined): Promise<void> {
  if (isTouch()) return
  await nextTick()
  focusFirstField(element(), { preventScroll: true })
}

/** Checks a form and returns whether it is valid. If not, focuses the first field with an error. */
export async function checkForm(form: VForm): Promise<boolean> {
  const { valid, errors } = await form.validate()
  if (!valid) document.getElementById(String(errors[0]?.id))?.focus()
  return valid
}

/** How long after a letter the user is still typing, in milliseconds. */
const TYPING = 1000

const inputAt = (form: Element | undefined, { clientX: x, clientY: y }: MouseEvent) =>
  [...(form?.querySelectorAll('.v-input') ?? [])].find((input) => {
    const { left, right, top, bottom } = input.getBoundingClientRect()
    return x >= left && x <= right && y >= top && y <= bottom
  })

/**
 * Focuses the first field when a form opens or has finished loading, or the one clicked while it was loading.
 * Waits for a pause in typing, so that the rest of a word does not end up in the wrong field. After a change
 * of page the focus is on the heading, which passes it on. A read-only form leaves it there, and so stays
 * scrolled to the top.
 */
export function useFirstField(form: Readonly<Ref<VForm | null>>, isReady: () => boolean): void {
  const elementOf = () => form.value?.$el as HTMLElement | undefined
  let lastLetter = -Infinity
  /**
   * The field clicked while the form was loading. Disabled fields receive no clicks, so its position counts.
   */
  let clicked: Element | undefined
  /** Whether Tab has led to a button because all fields were disabled. */
  let hasTabbed = false

  function noteKey({ key, timeStamp }: KeyboardEvent) {
    if (key.length === 1) lastLetter = timeStamp
    if (key === 'Tab' && !isReady()) hasTabbed = true
  }
  function notePress(event: MouseEvent) {
    if (!isReady()) clicked = inputAt(elementOf(), event)
  }
  onMounted(() => {
    window.addEventListener('keydown', noteKey, true)
    window.addEventListener('mousedown', notePress, true)
  })
  onBeforeUnmount(() => {
    window.removeEventListener('keydown', noteKey, true)
    window.removeEventListener('mousedown', notePress, true)
  })

  watch(
    isReady,
    async (ready) => {
      await nextTick()
      if (!ready) return
      for (let rest; (rest = lastLetter + TYPING - performance.now()) > 0;)
        await new Promise((resolve) => setTimeout(resolve, rest))
      const element = elementOf()
      const focused = document.activeElement
      const isElsewhere = !element?.contains(focused) || focused?.matches('h1')
      if (isReady() && !form.value?.isReadonly && (isElsewhere || (hasTabbed && !focused?.matches(FIELD))))
        focusFirstField(clicked?.querySelector(FIELD) ? clicked : element)
      clicked = undefined
      hasTabbed = false
    },
    { immediate: true },
  )
}

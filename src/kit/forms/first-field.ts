import { nextTick, watch, type Ref } from 'vue'
import type { VForm } from 'vuetify/components'

/** Matches fields in which the user can enter something. */
export const FIELD = ':is(input, textarea):not([type="hidden"], [type="file"], [readonly], :disabled)'
export const TEXT_FIELD = `${FIELD}:not([role="combobox"])`

export const focusFirstField = (element: Element | null | undefined, options?: FocusOptions): void =>
  element?.querySelector<HTMLElement>(FIELD)?.focus(options)

/** Checks a form and returns whether it is valid. If not, focuses the first field with an error. */
export async function checkForm(form: VForm): Promise<boolean> {
  const { valid, errors } = await form.validate()
  if (!valid) document.getElementById(String(errors[0]?.id))?.focus()
  return valid
}

/**
 * Focuses the first field when a form opens or has finished loading. After a change of page the focus is on
 * the heading, which passes it on. A read-only form leaves it there, and so stays scrolled to the top.
 */
export function useFirstField(form: Readonly<Ref<VForm | null>>, isReady: () => boolean): void {
  watch(
    isReady,
    async (ready) => {
      await nextTick()
      const element = form.value?.$el as HTMLElement | undefined
      const focused = document.activeElement
      if (!ready || form.value?.isReadonly) return
      if (!element?.contains(focused) || focused?.matches('h1')) focusFirstField(element)
    },
    { immediate: true },
  )
}

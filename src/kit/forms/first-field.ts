import { nextTick, watch, type Ref } from 'vue'
import type { VForm } from 'vuetify/components'

/** Those in which something can be entered. */
export const FIELD = ':is(input, textarea):not([type="hidden"], [type="file"], [readonly], :disabled)'
export const TEXT_FIELD = `${FIELD}:not([role="combobox"])`

/**
 * Whoever opens a form can type at once, or as soon as there is something to change. Its heading has the focus from the
 * change of screen and hands it on; a form that is only shown leaves it there, and so stays at its top.
 */
export function useFirstField(form: Readonly<Ref<VForm | null>>, isReady: () => boolean): void {
  watch(
    isReady,
    async (ready) => {
      await nextTick()
      const element = form.value?.$el as HTMLElement | undefined
      const focused = document.activeElement
      if (!ready || form.value?.isReadonly) return
      if (!element?.contains(focused) || focused?.matches('h1')) {
        element?.querySelector<HTMLElement>(FIELD)?.focus()
      }
    },
    { immediate: true },
  )
}

import { nextTick, watch, type Ref } from 'vue'
import type { VForm } from 'vuetify/components'

/** Those in which something can be entered. */
const FIELD = ':is(input, textarea):not([type="hidden"], [type="file"], [readonly], :disabled)'
export const TEXT_FIELD = `${FIELD}:not([role="combobox"])`

/** Whoever opens a form can type at once, or as soon as there is something to change. */
export function useFirstField(form: Readonly<Ref<VForm | null>>, isReady: () => boolean): void {
  watch(
    isReady,
    async (ready) => {
      await nextTick()
      const element = form.value?.$el as HTMLElement | undefined
      if (ready && !element?.contains(document.activeElement)) {
        element?.querySelector<HTMLElement>(FIELD)?.focus()
      }
    },
    { immediate: true },
  )
}

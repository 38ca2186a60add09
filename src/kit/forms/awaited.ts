import { getCurrentInstance, inject, onBeforeUnmount, useId, type ComponentInternalInstance } from 'vue'
import { VUETIFY_FORM } from './form-around'

/** What Vuetify's form expects of a field. */
interface Asked {
  id: string
  vm: Pick<ComponentInternalInstance, 'props' | 'proxy'>
  validate: () => Promise<string[]>
  reset: () => void
  resetValidation: () => void
}

interface Fields {
  register(field: Asked): void
  update(id: string, isValid: boolean, messages: string[]): void
  unregister(id: string): void
}

/**
 * Makes the surrounding form wait, before it saves, for something the user has started, such as reading a
 * photo or finding the position. If that fails or returns false, nothing is saved. The form then focuses the
 * element with the returned id, in which the caller shows the reason.
 */
export function saveWaitsFor(isThere: () => Promise<unknown>): string {
  const form = inject<Fields | null>(VUETIFY_FORM, null)
  const id = useId()
  if (!form) return id
  form.register({
    id,
    // This has no value that could change, but it belongs to a step like any field.
    vm: { props: {}, proxy: getCurrentInstance()?.proxy ?? null },
    validate: async () =>
      (await isThere().catch(() => false)) === false ? ['Something here could not be loaded'] : [],
    reset: () => undefined,
    resetValidation: () => undefined,
  })
  form.update(id, true, [])
  onBeforeUnmount(() => form.unregister(id))
  return id
}

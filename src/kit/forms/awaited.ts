import { getCurrentInstance, inject, onBeforeUnmount, useId, type ComponentInternalInstance } from 'vue'

/** What a form asks of its fields when it is saved. */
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

const FIELDS = Symbol.for('vuetify:form')

/**
 * Lets the form around wait, before it saves, for what its user has begun: a photo that is being read, a position that is
 * being looked for. Nothing is saved when that answers false; whoever is waited for says why, where the form finds the id
 * that it gets here.
 */
export function saveWaitsFor(isThere: () => Promise<unknown>): string {
  const form = inject<Fields | null>(FIELDS, null)
  const id = useId()
  if (!form) return id
  form.register({
    id,
    // It holds nothing that could be changed, but lies in a step like any field.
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

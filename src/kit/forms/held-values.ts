import { inject, onBeforeUnmount, provide, type InjectionKey, type Ref } from 'vue'
import type { VForm } from 'vuetify/components'
import { fieldValue } from './field-value'

const OWN_FIELDS: InjectionKey<Set<() => unknown>> = Symbol('own fields')

/** Returns a function that reads the values of all fields: Vuetify's own, and those of `reportValue`. */
export function useHeldValues(form: Readonly<Ref<VForm | null>>): () => unknown {
  const ownFields = new Set<() => unknown>()
  provide(OWN_FIELDS, ownFields)
  return () => [
    form.value?.items.map(({ vm }) => [vm.props.label, fieldValue(vm.props)]),
    [...ownFields].map((value) => value()),
  ]
}

/** Reports the value of a field to the form around it. For fields made of buttons, files etc. */
export function reportValue(value: () => unknown): void {
  const ownFields = inject(OWN_FIELDS, null)
  ownFields?.add(value)
  onBeforeUnmount(() => ownFields?.delete(value))
}

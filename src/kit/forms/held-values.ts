import { inject, onBeforeUnmount, provide, type InjectionKey, type Ref } from 'vue'
import type { VForm } from 'vuetify/components'
import { fieldValue } from './field-value'

const OWN_FIELDS: InjectionKey<Set<() => unknown>> = Symbol('own fields')

/** All that the fields of a form hold: those made of Vuetify's by themselves, the others as they tell. */
export function useHeldValues(form: Readonly<Ref<VForm | null>>): () => unknown {
  const ownFields = new Set<() => unknown>()
  provide(OWN_FIELDS, ownFields)
  return () => [
    form.value?.items.map(({ vm }) => [vm.props.label, fieldValue(vm.props)]),
    [...ownFields].map((value) => value()),
  ]
}

/** Tells the form around a field that is made of other things (buttons, files …) what it holds. */
export function reportValue(value: () => unknown): void {
  const ownFields = inject(OWN_FIELDS, null)
  ownFields?.add(value)
  onBeforeUnmount(() => ownFields?.delete(value))
}

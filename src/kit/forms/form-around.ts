import { inject, provide, type Ref } from 'vue'

interface FormAround {
  isReadonly: Readonly<Ref<boolean>>
  isDisabled: Readonly<Ref<boolean>>
}

const AROUND = Symbol.for('vuetify:form')

/** Whether the form around a field lets it be used; Vuetify's own fields ask for the same by themselves. */
export const useFormAround = () => inject<FormAround | null>(AROUND, null)

/** For fields that stand in a form but only look something up: it neither waits for them nor counts them as changed. */
export const detachFromForm = () => provide(AROUND, null)

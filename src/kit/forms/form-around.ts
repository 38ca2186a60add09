import { inject, provide, type Ref } from 'vue'

interface FormAround {
  isReadonly: Readonly<Ref<boolean>>
  isDisabled: Readonly<Ref<boolean>>
}

export const VUETIFY_FORM = Symbol.for('vuetify:form')

/** Returns whether the form around a field is read-only or disabled. Vuetify's fields check it themselves. */
export const useFormAround = () => inject<FormAround | null>(VUETIFY_FORM, null)

/**
 * Detaches the fields in a component, such as a search, from the form around it: the form neither checks them
 * nor counts them as changes.
 */
export const detachFromForm = () => provide(VUETIFY_FORM, null)

import { inject, type Ref } from 'vue'

interface FormAround {
  isReadonly: Readonly<Ref<boolean>>
  isDisabled: Readonly<Ref<boolean>>
}

/** Whether the form around a field lets it be used; Vuetify's own fields ask for the same by themselves. */
export const useFormAround = () => inject<FormAround | null>(Symbol.for('vuetify:form'), null)

import { watchEffect, type Ref } from 'vue'
import type { VForm } from 'vuetify/components'
import { fieldValue, type FieldProps } from './field-value'

/**
 * Takes a message from its field as soon as its reason has gone, also when another field has mended it: an end is right
 * once the start has moved. New messages come only from the field itself and from saving.
 */
export function useDueMessages(form: Readonly<Ref<VForm | null>>): void {
  watchEffect(
    () => {
      for (const { isValid, errorMessages, vm, validate } of form.value?.items ?? []) {
        if (isValid === false && !isDue(errorMessages[0], vm.props)) void validate()
      }
    },
    { flush: 'post' },
  )
}

/** Whether the rules of the field still say this; what others say of it they take back themselves. */
function isDue(message: string | undefined, field: FieldProps) {
  if (message === undefined || [field.errorMessages].flat().includes(message)) return true
  const value = fieldValue(field)
  const verdicts = (field.rules as unknown[]).map((rule) => (typeof rule === 'function' ? rule(value) : rule))
  const first = verdicts.find(
    (verdict) => typeof verdict === 'string' || !verdict || verdict instanceof Promise,
  )
  // A rule that has to ask first is left to its field.
  return first instanceof Promise || (first !== undefined && (first || '') === message)
}

import { watchEffect, type Ref } from 'vue'
import type { VForm } from 'vuetify/components'
import { fieldValue, type FieldProps } from './field-value'

/**
 * Removes an error as soon as its cause is gone, even if the user has fixed it in another field: an end
 * becomes valid when its start moves. New errors appear only through the field itself or on saving.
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

/** Whether the rules of the field still return this message. Messages from `errorMessages` are kept. */
function isDue(message: string | undefined, field: FieldProps) {
  if (message === undefined || [field.errorMessages].flat().includes(message)) return true
  const value = fieldValue(field)
  const verdicts = (field.rules as unknown[]).map((rule) => (typeof rule === 'function' ? rule(value) : rule))
  const first = verdicts.find(
    (verdict) => typeof verdict === 'string' || !verdict || verdict instanceof Promise,
  )
  // A rule that returns a promise is left to the field.
  return first instanceof Promise || (first !== undefined && (first || '') === message)
}

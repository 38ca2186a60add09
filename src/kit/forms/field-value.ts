/** The props that all of Vuetify's fields have in common. */
export type FieldProps = Record<string, unknown>

/** Returns the value of a field. For a pick list this is the chosen entry, not the search text. */
export const fieldValue = ({ validationValue, modelValue }: FieldProps) =>
  validationValue === undefined ? modelValue : validationValue

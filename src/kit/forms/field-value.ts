/** What a form knows of its fields: the properties that all of Vuetify's have in common. */
export type FieldProps = Record<string, unknown>

/** What a field holds: in a pick list that is the entry chosen, not the text by which it is looked for. */
export const fieldValue = ({ validationValue, modelValue }: FieldProps) =>
  validationValue === undefined ? modelValue : validationValue

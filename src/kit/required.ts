/** Rule of a field that must not stay empty. */
export const required = (value: unknown) => Boolean(value) || 'required'

/** Rule of a field that must not stay empty. */
export const required =
  (message = 'required') =>
  (value: unknown) =>
    Boolean(value) || message

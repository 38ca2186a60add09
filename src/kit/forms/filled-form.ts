/** What a form holds of a record: a field that is missing there, or null, is blank. */
export const filledForm = <Form extends object>(blank: Form, stored: object = {}): Form =>
  Object.fromEntries(
    Object.entries(blank).map(([field, nothing]) => [field, Reflect.get(stored, field) ?? nothing]),
  ) as Form

/** Returns the form values for a record. Fields that are missing or null in the record are blank. */
export const filledForm = <Form extends object>(blank: Form, stored: object = {}): Form =>
  Object.fromEntries(
    Object.entries(blank).map(([field, nothing]) => [field, Reflect.get(stored, field) ?? nothing]),
  ) as Form

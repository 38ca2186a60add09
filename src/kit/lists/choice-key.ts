/** Under such a name the browser keeps which columns of a list its user wants to see. */
export type ChoiceKey = `${string}Header` | `${string}header`

/** Whether something in the browser's storage is a choice of columns. */
export const isColumnChoice = (key: string) => /header$/i.test(key)

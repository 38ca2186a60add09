/** A key in the browser's storage for the columns that the user wants to see in a list. */
export type ChoiceKey = `${string}Header` | `${string}header`

/** Whether a key in the browser's storage holds a choice of columns. */
export const isColumnChoice = (key: string) => /header$/i.test(key)

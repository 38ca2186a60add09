import type { RightName } from '../session/session'

export interface Place {
  path: string
  /** The name of the route. */
  name: string
}

/** A page that adds, edits and shows records. `id` is the query parameter for the record's id. */
export interface FormPlace extends Place {
  id: string
}

/** What must be known of a master before its definition is loaded. */
export interface MasterScreens {
  /** The screen code whose rights apply to the routes and buttons. */
  code: string
  /** The rights that everyone has who can open the list. */
  unasked?: readonly RightName[]
  places: { landing: Place; add?: Place; edit?: Place; form?: FormPlace }
}

import type { RightName } from '../session/session'

export interface Place {
  path: string
  /** The name of the route. */
  name: string
}

/** One page that adds, edits and shows records; its query names the record under this key. */
export interface FormPlace extends Place {
  id: string
}

/** What has to be known of a master before one of its screens is opened; its definition repeats it. */
export interface MasterScreens {
  /** Screen code; the actions and the routes follow its rights. */
  code: string
  /** What the screens offer to everybody who has come to the list, without a right. */
  unasked?: readonly RightName[]
  places: { landing: Place; add?: Place; edit?: Place; form?: FormPlace }
}

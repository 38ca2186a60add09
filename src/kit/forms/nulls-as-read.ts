import { essence } from './unsaved'

/**
 * A changed record as it is written: what was null when it was read, and has been left as the form showed it, stays
 * null, although a text field holds "" and a list of rows opens with a blank one.
 */
export const nullsAsRead = <Written extends object>(written: Written, shown: object, stored: object) =>
  Object.fromEntries(
    Object.entries(written).map(([field, value]) => {
      const isLeft = field in shown && essence(value) === essence(Reflect.get(shown, field))
      return [field, isLeft && Reflect.get(stored, field) === null ? null : value]
    }),
  ) as Written

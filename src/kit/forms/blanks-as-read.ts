import { fingerprint } from './unsaved'

/**
 * A changed record as it is written: what was blank when it was read, and has been left so, goes back as it came. What was
 * null stays null, although a text field holds "" and a list of rows opens with a blank one; what the record did not name
 * at all is not written, or it would empty what is stored.
 */
export const restoreBlanks = <Written extends object>(written: Written, shown: object, stored: object) =>
  Object.fromEntries(
    Object.entries(written).flatMap(([field, value]) => {
      const isLeft = field in shown && fingerprint(value) === fingerprint(Reflect.get(shown, field))
      if (isLeft && Reflect.get(stored, field) === null) return [[field, null]]
      return isLeft && !(field in stored) && !fingerprint(value) ? [] : [[field, value]]
    }),
  ) as Written

import { fingerprint } from './unsaved'

/**
 * Returns a changed record with its untouched blank fields as they were loaded. Null stays null, although a
 * text field holds "" and a list of rows opens with a blank one. Untouched blank fields that the loaded
 * record did not have are left out, because sending them would clear what is stored.
 */
export const restoreBlanks = <Written extends object>(written: Written, shown: object, stored: object) =>
  Object.fromEntries(
    Object.entries(written).flatMap(([field, value]) => {
      const isLeft = field in shown && fingerprint(value) === fingerprint(Reflect.get(shown, field))
      if (isLeft && Reflect.get(stored, field) === null) return [[field, null]]
      return isLeft && !(field in stored) && !fingerprint(value) ? [] : [[field, value]]
    }),
  ) as Written

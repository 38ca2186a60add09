/*
 * Runs `addDialogMaster` with each value of `validateFlag` and checks whether the form can be
 * saved, which address checks the name and which record is sent.
 */
import { expect, it } from 'vitest'
import { given } from '@/frame/masters/given'
import { addDialogMaster, type AddDialogData } from './add-dialog-master'

const liftMake: AddDialogData = {
  title: 'Lift Make',
  route: 'lift_make_mstr',
  fieldName: 'liftmake',
  validateRoute: 'validate_lift_make',
  validateFlag: 'params',
}

it.each([
  ['params', true, 'validate_lift_make/?liftmake=a%2Fb%3F%20'],
  ['route', true, 'validate_lift_make/a%2Fb%3F%20'],
  ['', false, undefined],
] as const)('checks a name with the flag "%s"', (validateFlag, ready, address) => {
  const { add } = addDialogMaster({ ...liftMake, validateFlag })
  // A capital, a slash, a question mark and a final space: the address needs them in lower case
  // and encoded, while the record keeps the name as typed.
  const typed = { liftmake: 'A/B? ' }
  expect(add!.ready!(typed)).toBe(ready)
  if (address) expect(add!.check!(typed, given())).toBe(address)
  expect(add!.record(typed, { ...given(), entity: 3 })).toEqual({ liftmake: 'A/B? ', entity_id: 3 })
})

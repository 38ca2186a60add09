/*
 * Checks how a named master turns a typed name into a lookup address and a record, depending on
 * validateFlag.
 */
import { expect, it } from 'vitest'
import { given } from '@/masters/engine/given'
import { namedMaster, type NamedMaster } from './named-master'

const liftMake: NamedMaster = {
  title: 'Lift Make',
  route: 'lift_make_mstr',
  fieldName: 'liftmake',
  validateRoute: 'validate_lift_make',
  validateFlag: 'params',
}

// "A/B? " is looked up in lower case and escaped, as a%2Fb%3F%20, but recorded exactly as typed.
// The last case is not ready and has no address to compare.
it.each([
  ['params', true, 'validate_lift_make/?liftmake=a%2Fb%3F%20'],
  ['route', true, 'validate_lift_make/a%2Fb%3F%20'],
  ['', false, undefined],
] as const)('looks the name up by "%s"', (validateFlag, ready, address) => {
  const { add } = namedMaster({ ...liftMake, validateFlag })
  const typed = { liftmake: 'A/B? ' }
  expect(add!.ready!(typed)).toBe(ready)
  if (address) expect(add!.check!(typed, given())).toBe(address)
  expect(add!.record(typed, { ...given(), entity: 3 })).toEqual({ liftmake: 'A/B? ', entity_id: 3 })
})

/*
 * Puts each case to both `NameMap` and `findNamed`, which must agree on the name.
 */
import { expect, test } from 'vitest'
import { findNamed, NameMap } from './named'

// An exact match wins over one with another dash, and two inexact matches count as none.
test.each<[wanted: string, names: string[], found: string | undefined]>([
  ['2002 – sita devi', ['2002 - sita devi', '2003 - sita devi'], '2002 - sita devi'],
  ["d'souza", ['d’souza'], 'd’souza'],
  ['2 – 5 mm', ['2 - 5 mm', '2 – 5 mm'], '2 – 5 mm'],
  ['2 — 5 mm', ['2 - 5 mm', '2 – 5 mm'], undefined],
  ['2 5 mm', ['2 - 5 mm'], undefined],
])('finds the name "%s" among %j: %s', (wanted, names, found) => {
  expect(new NameMap(names.map((name) => [name, name])).get(wanted)).toBe(found)
  expect(
    findNamed(
      names.map((name) => ({ name })),
      wanted,
    )?.name,
  ).toBe(found)
})

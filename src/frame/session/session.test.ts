/*
 * Checks that emptying the session clears both storages except for column choices; "rescued_7"
 * goes because it lacks the prefix for unfinished work.
 */
import { expect, test } from 'vitest'
import { afterThisTest } from '../../../test/cleanup'
import { session } from './session'

test('signing out removes what was typed in forms, but not the columns chosen for lists', () => {
  afterThisTest(() => localStorage.clear())
  localStorage.setItem('liftsHeader', '[]')
  for (const storage of [localStorage, sessionStorage]) storage.setItem('rescued_7', 'Rope replaced')
  session.empty()
  expect(Object.keys(localStorage)).toEqual(['liftsHeader'])
  expect(Object.keys(sessionStorage)).toEqual([])
})

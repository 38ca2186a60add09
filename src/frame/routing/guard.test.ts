/*
 * Checks the decision of the route guard as a table: each row gives a route, its meta, and the
 * session, and expects the path to open instead, or null if the screen may be shown. The guard
 * takes all of this as arguments, so neither a router nor a stored session is needed.
 */
import { expect, test } from 'vitest'
import { redirectFor } from './guard'

/**
 * Builds a right that names a single permission and leaves the others out.
 */
const right = (field: string, value: boolean) => ({
  screen_code: 'SCN_BRANCH',
  modules_rights_id: 1,
  [field]: value,
})
const branch = { auth: true, page_code: 'SCN_BRANCH', page_type: 'add_screen' as const }
const survey = 'survey_answer_employee_result'

// After the description, the columns are the route name, meta, token, domain, rights and expected
// path. The order of the guard's checks matters: the owner is sent away from "branch" despite
// holding `add_screen`, because the domain is examined before the rights.
test.each([
  ['a visitor opens the sign-in page', 'login', { isnoadmintoshow: true }, '', '', [], null],
  ['a visitor opens a screen', 'branch', branch, '', '', [], '/login'],
  ['a visitor opens a survey by its link', survey, {}, '', '', [], null],
  ['a visitor opens a survey for signed-in users', survey, { auth: true }, '', '', [], '/login'],
  ['a user goes back to the sign-in page', 'login', { isnoadmintoshow: true }, 't', 'acme', [], '/'],
  ['a user opens a survey', survey, { auth: true }, 't', 'acme', [], null],
  ['a user without the right', 'branch', branch, 't', 'acme', [right('landing', true)], '/show_list'],
  [
    'a user who may only view, on a page that allows it',
    'branch',
    { ...branch, page_type: ['add_screen', 'landing'] as const },
    't',
    'acme',
    [right('landing', true)],
    null,
  ],
  [
    'a user with only the right for the page',
    'branch',
    branch,
    't',
    'acme',
    [right('add_screen', true)],
    null,
  ],
  [
    'one of several rights is enough',
    'branch',
    branch,
    't',
    'acme',
    [right('add_screen', false), right('add_screen', true)],
    null,
  ],
  ['a screen without a code', 'x', { auth: true }, 't', 'acme', [right('landing', true)], '/show_list'],
  ['a screen for all users', 'show_list', { auth: true, isnoadmintoshow: true }, 't', 'acme', [], null],
  ['the owner opens a common screen', 'client', { auth: true, iscommontoshow: true }, 't', 'admin', [], null],
  [
    'the owner opens a tenant screen',
    'branch',
    branch,
    't',
    'admin',
    [right('add_screen', true)],
    '/checklist_Template_page',
  ],
] as const)('redirects only if necessary: %s', (_, name, meta, token, domain, screenRights, target) => {
  // The copy is needed because `as const` makes the lists read-only, while the guard's type asks
  // for a mutable array.
  expect(redirectFor(name, meta, { token, domain, screenRights: [...screenRights] })).toBe(target)
})

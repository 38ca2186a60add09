/*
 * Checks what the user is told when a request fails, how values get into an address, and how lists
 * are read from responses. No request is sent: the errors are built by hand as Axios would throw
 * them. Each carries its config, because the method and `savesNothing` decide whether the request
 * may have changed something although it failed.
 */
import { AxiosError, type AxiosResponse, type InternalAxiosRequestConfig } from 'axios'
import { describe, expect, test } from 'vitest'
import { listOf, rowsOrNone } from './list-of'
import { path } from './path'
import { reasonOf, saveFailure } from './save-failure'

/**
 * A write by default, the case in which a lost response leaves the result open. The cast is needed
 * because the headers are missing.
 */
const config = { method: 'post' } as InternalAxiosRequestConfig
/**
 * The server has answered with this status. `by` overrides parts of the config, which is the same
 * in the error and in its response.
 */
const rejected = (status: number, data: unknown, by: object = {}) => {
  const sent = { ...config, ...by }
  return new AxiosError('Request failed', undefined, sent, undefined, {
    status,
    data,
    config: sent,
  } as AxiosResponse)
}
/**
 * Here and in `tooLate` there is no response, so nothing tells whether the server has received the
 * request.
 */
const offline = (by: object) => new AxiosError('Network Error', AxiosError.ERR_NETWORK, { ...config, ...by })
const tooLate = (by: object) => new AxiosError('timeout', AxiosError.ETIMEDOUT, { ...config, ...by })

// A 422, 413 or 500 counts as not saved. After a 502, a 504 or no response at all, a write may
// have succeeded, so the message says so; a read, or a request marked `savesNothing`, leaves no
// such doubt. A bare status text such as "Bad Gateway" explains nothing and gives way to a general
// sentence, while a real sentence from the server is kept.
test.each([
  [rejected(422, { message: ' "name" is missing ' }), 'Not saved. "name" is missing'],
  [rejected(500, '<html>'), 'Not saved. The server did not answer as expected. Try again.'],
  [
    rejected(502, { message: 'Bad Gateway' }),
    'This may not have been saved. The server did not answer as expected. Check before you try again.',
  ],
  [
    rejected(504, { message: 'The tax office is closed' }),
    'This may not have been saved. The tax office is closed. Check before you try again.',
  ],
  [rejected(413, '<html>'), 'Not saved. This is too much at once. Send fewer or smaller files.'],
  [rejected(200, '<html>'), 'Not saved. The server did not answer as expected. Try again.'],
  [offline({}), 'This may not have been saved. The server cannot be reached. Try again.'],
  [
    tooLate({}),
    'This may not have been saved. The server did not answer in time. Check before you try again.',
  ],
  [offline({ method: 'get' }), 'Not saved. The server cannot be reached. Try again.'],
  [tooLate({ method: 'get' }), 'Not saved. The server did not answer in time. Try again.'],
  [tooLate({ savesNothing: true }), 'Not saved. The server did not answer in time. Try again.'],
  [new TypeError('x is undefined'), 'Not saved. Something went wrong. Try again.'],
])('explains a failed save: %s', (error, message) => {
  expect(saveFailure(error)).toBe(message)
  // With a heading of its own, the caller gets the full text of `reasonOf` after it. The doubt
  // about a write is then expressed there and not in the opening words.
  expect(saveFailure(error, 'Region not saved')).toBe(`Region not saved. ${reasonOf(error)}`)
})

// The name of a field becomes the start of the sentence, without "_id". A text in lower case
// continues it, as in "Name is reserved", and one with a capital follows a colon, as in "State:
// Unknown". Errors under `base` belong to no field. `message` wins over `errors` unless it is only
// the status text.
test.each([
  [{ errors: { name: ['is reserved'] } }, 'Name is reserved'],
  [{ errors: { state_id: ['Unknown'], base: 'Too many.' } }, 'State: Unknown. Too many.'],
  [{ errors: [{ field: 'pin_code', message: 'has 6 digits' }] }, 'Pin code has 6 digits'],
  [{ error: 'Too late' }, 'Too late'],
  [['Too late', 'Too early'], 'Too late. Too early.'],
  [{ message: 'Taken', errors: { name: ['is taken'] } }, 'Taken'],
  [{ message: 'Unprocessable Entity', errors: { name: ['is taken'] } }, 'Name is taken'],
  [{ errors: { detail: 'Bad Request' } }, 'The server did not answer as expected. Try again.'],
  ['<html>Too large</html>', 'The server did not answer as expected. Try again.'],
])('finds the reason of a rejection in %j', (answer, reason) => {
  expect(reasonOf(rejected(422, answer))).toBe(reason)
  // Details of a crash in the server must not reach the user.
  expect(reasonOf(rejected(500, { errors: ['Crash in line 7'] }))).not.toContain('Crash')
})

// The advice depends on the failure: after a timeout or a 502 the user should check first, but if
// the server cannot be reached, they may try again at once.
test.each([
  [offline({ method: 'put' }), 'The server cannot be reached. This may have gone through anyway. Try again.'],
  [
    tooLate({ method: 'delete' }),
    'The server did not answer in time. This may have gone through anyway. Check before you try again.',
  ],
  [
    rejected(502, { message: 'The tax office is closed' }),
    'The tax office is closed. This may have gone through anyway. Check before you try again.',
  ],
  [tooLate({ method: 'get' }), 'The server did not answer in time. Try again.'],
])('says when an action may have succeeded without a response: %s', (error, reason) => {
  expect(reasonOf(error)).toBe(reason)
})

// Trying again cannot help if the address does not exist. A `put` or `delete` may also fail
// because its record is gone, so the text mentions that; a `post` gets the shorter one. Standard
// texts such as "Not Found" are passed over, but a sentence written for the user is shown.
test.each([
  ['post', {}, 'This cannot be done here.'],
  ['put', { errors: { detail: 'Not Found' } }, 'This cannot be done here, or the record no longer exists.'],
  ['put', { message: 'Not Found' }, 'This cannot be done here, or the record no longer exists.'],
  [
    'delete',
    { message: 'No route matches [DELETE] "/x"' },
    'This cannot be done here, or the record no longer exists.',
  ],
  ['put', { message: 'This ticket has no technicians yet.' }, 'This ticket has no technicians yet.'],
  ['get', {}, 'The server did not answer as expected. Try again.'],
])('suggests no retry if the server does not support a write: %s %o', (method, answer, reason) => {
  expect(reasonOf(rejected(404, answer, { method }))).toBe(reason)
  // A request that saves nothing is treated like a read, whatever its method.
  expect(reasonOf(rejected(404, {}, { method, savesNothing: true }))).toContain('Try again')
})

describe('a value in an address', () => {
  // Browsers resolve these two as steps within a path, even though encoding leaves them unchanged:
  // "validate_region/../3" would be sent as "3", a different address.
  test.each(['.', '..'])('cannot be "%s", and a message says so', (text) => {
    const build = () => path`validate_region/${text}/3`
    expect(build).toThrow(`"${text}" cannot be used here`)
    // The check above makes sure that `build` throws. Without it, the test would pass if nothing
    // was thrown, as the `catch` would not run.
    try {
      build()
    } catch (error) {
      // The text of this error is shown, unlike that of the `TypeError` above, which becomes
      // "Something went wrong".
      expect(saveFailure(error, 'Region not saved')).toContain(`"${text}" cannot be used here`)
    }
  })

  test('may contain dots and slashes, and a query may contain anything', () => {
    // Three dots have no special meaning in a path. The slash is encoded, so "../b" stays a single
    // segment, and after the question mark ".." is plain text.
    expect(path`a/${'...'}/${'../b'}?name=${'..'}`).toBe('a/.../..%2Fb?name=..')
  })
})

test('returns the list of a response, and throws if there is none', () => {
  expect(listOf({ data: { data: [] } })).toEqual([])
  // A list that is null counts as empty. The key is "data" by default, and an empty key stands for
  // the whole body.
  expect(listOf({ data: { data: null } })).toEqual([])
  expect(listOf({ data: { stages: [1] } }, 'stages')).toEqual([1])
  expect(listOf({ data: [1] }, '')).toEqual([1])
  expect(listOf({ data: null }, '')).toEqual([])
  // A body without the expected list is an error, so that a wrong answer does not look like an
  // empty list. This includes a list under another key, and a bare list when no empty key was
  // given.
  for (const data of ['', null, {}, { data: 'none' }, { stages: [] }, []]) {
    expect(() => listOf({ data })).toThrow('no list')
  }
})

test('counts a 404 as an empty list, but no other failure', async () => {
  await expect(rowsOrNone(Promise.reject(rejected(404, {})))).resolves.toEqual([])
  // `toBe` demands the very same error object, so that the caller can still explain it with its
  // status and config. The last one has no response and therefore no status to compare.
  for (const failure of [rejected(403, {}), rejected(500, {}), offline({ method: 'get' })])
    await expect(rowsOrNone(Promise.reject(failure))).rejects.toBe(failure)
})

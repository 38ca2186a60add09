import { AxiosError, type AxiosResponse, type InternalAxiosRequestConfig } from 'axios'
import { describe, expect, test } from 'vitest'
import { listOf } from './list-of'
import { path } from './path'
import { saveFailure } from './save-failure'

const config = {} as InternalAxiosRequestConfig
const refused = (status: number, data: unknown) =>
  new AxiosError('Request failed', undefined, config, undefined, { status, data, config } as AxiosResponse)

test.each([
  [refused(422, { message: ' "name" is missing ' }), /^Not saved. "name" is missing$/],
  [refused(502, '<html>Bad gateway</html>'), /did not answer as expected/],
  [refused(413, '<html>Too large</html>'), /fewer or smaller files/],
  [refused(200, '<html>Sign in to the network</html>'), /did not answer as expected/],
  [new AxiosError('Network Error', AxiosError.ERR_NETWORK), /cannot be reached/],
  [
    new AxiosError('timeout', AxiosError.ETIMEDOUT),
    /This may not have been saved. The server did not answer in time/,
  ],
  [new TypeError('x is undefined'), /^Not saved. Something went wrong/],
])('explains the error %s with %s', (error, message) => {
  expect(saveFailure(error)).toMatch(message)
  expect(saveFailure(error, 'Region not stored')).toBe('Region not stored')
})

describe('a value in an address', () => {
  test.each(['.', '..'])('cannot be "%s", and a message says so', (text) => {
    const build = () => path`validate_region/${text}/3`
    expect(build).toThrow(`"${text}" cannot be used here`)
    try {
      build()
    } catch (error) {
      expect(saveFailure(error, 'Region not stored')).toContain(`"${text}" cannot be used here`)
    }
  })

  test('may contain dots and slashes, and a query may contain anything', () => {
    expect(path`a/${'...'}/${'../b'}?name=${'..'}`).toBe('a/.../..%2Fb?name=..')
  })
})

test('rejects a response without its list', () => {
  expect(listOf({ data: { data: [] } })).toEqual([])
  expect(listOf({ data: { stages: [1] } }, 'stages')).toEqual([1])
  expect(listOf({ data: [1] }, '')).toEqual([1])
  for (const data of ['', null, {}, { data: null }, { stages: [] }, []]) {
    expect(() => listOf({ data })).toThrow('no list')
  }
})

/*
 * Runs `resolveAddresses` for each kind of environment and compares the complete set of addresses.
 */
import { expect, test } from 'vitest'
import { resolveAddresses } from './settings'

/**
 * Two of these origins end with a slash, which must not appear twice in the results.
 */
const settings = {
  productionOrigin: 'https://api.test/',
  productionAnalyticsOrigin: 'https://analytics.test',
  developmentOrigin: 'https://staging.test',
  developmentAnalyticsOrigin: 'https://staging-analytics.test',
  lanHost: 'server',
  contentOrigin: 'https://content.test/',
}

// Names are trimmed and compared in lower case, and unknown ones fall back to localhost. Without
// an analytics origin the base stays empty, not '/api/'.
test.each([
  ['production', 'https://api.test', 'https://analytics.test/api/'],
  ['  Production ', 'https://api.test', 'https://analytics.test/api/'],
  ['development', 'https://staging.test', 'https://staging-analytics.test/api/'],
  ['lan', 'http://server:4001', ''],
  ['lan_secure', 'https://server:4001', ''],
  ['local', 'http://localhost:4001', ''],
  ['anything', 'http://localhost:4001', ''],
])('the environment "%s" uses %s', (environment, origin, analyticsBase) => {
  expect(resolveAddresses({ ...settings, environment })).toEqual({
    bareOrigin: `${origin}/`,
    tenantApi: `${origin}/tapi`,
    platformApi: `${origin}/api`,
    apiurl: `${origin}/api/`,
    $imgurl: `${origin}/uploads/`,
    $imgurl_original: 'https://content.test/compliance/uploads/original_',
    analyticsBase,
  })
})

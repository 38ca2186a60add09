/*
 * Checks which service a request goes to, given the path of the page and the address. The function
 * gets the service addresses as an argument, so no browser page is needed.
 */
import { expect, test } from 'vitest'
import { requestAddress } from './request-address'

/**
 * The function reads only `bareOrigin` and `analyticsBase`; both end in a slash because the rest
 * is simply appended.
 */
const addresses = {
  bareOrigin: 'https://b/',
  tenantApi: '',
  platformApi: '',
  apiurl: '',
  $imgurl: '',
  $imgurl_original: '',
  analyticsBase: 'https://a/api/',
}

// Page names are compared with their letter case. A slash at the start of an address is kept,
// which also makes the first part of "/entities" empty, so on "kpi_bots" it misses the exception
// for "entities".
test.each([
  ['/renewal_type_mstr/add', 'renewal_type_mstr', 'https://b/tapi/renewal_type_mstr'],
  ['/show_list', '/get_users_device/7', 'https://b/tapi//get_users_device/7'],
  ['/', 'branch', 'https://b/tapi/branch'],
  ['/login', 'api/sessions/login', 'https://b/api/sessions/login'],
  ['/lead_landing', 'client_leads', 'https://b/api/client_leads'],
  ['/Common_user/3', 'common_users', 'https://b/api/common_users'],
  ['/common_user', 'common_users', 'https://b/tapi/common_users'],
  ['/lead_landing', 'update_sync_datas', 'https://a/api/update_sync_datas'],
  ['/show_list', 'analytics_users', 'https://a/api/analytics_users'],
  ['/show_list', 'analytics_users/4', 'https://b/tapi/analytics_users/4'],
  ['/kpi_bots', 'entities_getclients', 'https://a/api/entities_getclients'],
  ['/kpi_bots/4', 'entities/3', 'https://b/tapi/entities/3'],
  ['/kpi_bots', '/entities', 'https://a/api//entities'],
  ['/kpi_bots', 'getUserRoles', 'https://b/tapi/getUserRoles'],
])('on the page %s, a request to %s goes to %s', (page, address, full) => {
  expect(requestAddress(page, address, addresses)).toBe(full)
})

test('without an analytics service, its calls stay relative to the page', () => {
  expect(requestAddress('/show_list', 'update_sync_datas', { ...addresses, analyticsBase: '' })).toBe(
    'update_sync_datas',
  )
})

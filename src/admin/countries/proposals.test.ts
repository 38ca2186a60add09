/*
 * Checks the two proposals for a country, which are looked up independently: the currency by exact
 * name, the time zone by exact code. Each is "" if its own lookup finds nothing.
 */
import { expect, it } from 'vitest'
import { currencyOf, timezoneOf } from './proposals'

// A country with several zones gets the first in the list, hence America/Adak for the United
// States.
it.each([
  ['India', 'IN', 'INR', 'Asia/Kolkata(UTC +05:30)'],
  ['United States', 'US', 'USD', 'America/Adak(UTC -10:00)'],
  ['Australia', 'AU', 'AUD', 'Antarctica/Macquarie(UTC +11:00)'],
  ['United Kingdom', 'GB', 'GBP', 'Europe/London(UTC)'],
  ['Scotland', '', 'GBP', ''],
  ['Palestine', 'PS', '', 'Asia/Gaza(UTC +02:00)'],
  ['Russia', 'RU', '', 'Asia/Anadyr(UTC +12:00)'],
  ['india', 'in', '', ''],
])('suggests for %s (%s) the currency "%s" and the time zone "%s"', (name, code, currency, timezone) => {
  expect([currencyOf(name), timezoneOf(code)]).toEqual([currency, timezone])
})

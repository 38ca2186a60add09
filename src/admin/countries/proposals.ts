import currencyByCountry from './currencies.json'
import countryTimeZones from './time-zones.json'

/** Returns the currency of a country by its English name, or "" if there is none. */
export const currencyOf = (country: string) =>
  currencyByCountry.find((row) => row.country === country)?.currency_code ?? ''

const zoneText = ({ timezone, gmt }: (typeof countryTimeZones)[number]) => `${timezone}(${gmt})`

/**
 * Returns the first time zone of a country by its two-letter code, such as "Asia/Kolkata(UTC +05:30)", or "".
 */
export function timezoneOf(code: string): string {
  const zone = countryTimeZones.find(({ iso }) => iso === code)
  return zone ? zoneText(zone) : ''
}

export const currencies = [
  ...new Set(currencyByCountry.flatMap(({ currency_code }) => currency_code ?? [])),
].sort()
export const timezones = countryTimeZones.map(zoneText)

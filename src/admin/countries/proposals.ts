import currencyByCountry from './currencies.json'
import countryTimeZones from './time-zones.json'

/** The currency of a country by its English name; empty where none is known. */
export const currencyOf = (country: string) =>
  currencyByCountry.find((row) => row.country === country)?.currency_code ?? ''

const zoneText = ({ timezone, gmt }: (typeof countryTimeZones)[number]) => `${timezone}(${gmt})`

/** The first time zone of a country by its two-letter code, "Asia/Kolkata(UTC +05:30)"; empty where none is known. */
export function timezoneOf(code: string): string {
  const zone = countryTimeZones.find(({ iso }) => iso === code)
  return zone ? zoneText(zone) : ''
}

/** All currencies and time zones, for users to whom a proposal is no use. */
export const currencies = [
  ...new Set(currencyByCountry.flatMap(({ currency_code }) => currency_code ?? [])),
].sort()
export const timezones = countryTimeZones.map(zoneText)

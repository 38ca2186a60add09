// Writes the time zones that the platform owner's forms propose, as the public time-zone database had them in its
// edition 2021a, with the offsets of February 2021:
//
//     npx tsx scripts/time-zones.ts DIRECTORY NAMES > src/admin/countries/time-zones.json
//     npx prettier --write src/admin/countries
//
// DIRECTORY holds that edition as JSON, as the package moment-timezone 0.5.33 ships it in `data`; NAMES is the list of
// countries by ISO 3166-1 of Debian's iso-codes, `json/iso_3166-1.json`.
import { readFileSync } from 'node:fs'
import { join } from 'node:path'

const [directory = '', names = ''] = process.argv.slice(2)
const read = <Content>(path: string) => JSON.parse(readFileSync(path, 'utf8')) as Content

type Packed = { zones: string[]; links: string[] }
type Listed = { zones: Record<string, { name: string; countries: string[] }> }
type Names = { '3166-1': { alpha_2: string; name: string }[] }

const FEBRUARY = Date.UTC(2021, 1, 15) / 60_000

/** How the countries were called when the list was made. */
const FORMER_NAMES: Record<string, string> = { CZ: 'Czech Republic', NL: 'Netherlands', TR: 'Turkey' }
/** The database counts this zone to two countries and lists it under the second. */
const LISTED_UNDER: Record<string, string> = { 'Europe/Simferopol': 'UA' }

const countries = new Map(
  read<Names>(names)['3166-1'].map(({ alpha_2, name }) => [alpha_2, FORMER_NAMES[alpha_2] ?? name]),
)
const { zones, links } = read<Packed>(join(directory, 'packed/latest.json'))
const packed = new Map(zones.map((zone) => [zone.split('|')[0], zone]))
for (const [zone, alias] of links.map((link) => link.split('|'))) packed.set(alias, packed.get(zone)!)

const DIGITS = '0123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWX'

/** Numbers are written to the base of 60. */
function toNumber(text = '') {
  const [whole, fraction = ''] = text.replace('-', '').split('.')
  const digits = [...whole, ...fraction].reduce((sum, digit) => sum * 60 + DIGITS.indexOf(digit), 0)
  return (text.startsWith('-') ? -1 : 1) * (digits / 60 ** fraction.length)
}

/** Minutes that a zone was behind UTC in February 2021. */
function minutesBehind(zone: string) {
  const [, , offsets, turns, spans] = packed.get(zone)!.split('|')
  let until = 0
  const past = spans ? spans.split(' ').filter((span) => (until += toNumber(span)) <= FEBRUARY).length : 0
  return Math.round(toNumber(offsets!.split(' ')[toNumber(turns![past])]))
}

const two = (number: number) => String(number).padStart(2, '0')

function offsetText(behind: number) {
  if (behind === 0) return 'UTC'
  const minutes = Math.abs(behind)
  return `UTC ${behind > 0 ? '-' : '+'}${two(Math.floor(minutes / 60))}:${two(minutes % 60)}`
}

const byCode = (a = '', b = '') => (a < b ? -1 : a > b ? 1 : 0)

const rows = Object.values(read<Listed>(join(directory, 'meta/latest.json')).zones)
  .map(({ name: timezone, countries: [first = ''] }) => {
    const iso = LISTED_UNDER[timezone] ?? first
    return { iso, country: countries.get(iso), timezone, gmt: offsetText(minutesBehind(timezone)) }
  })
  .sort((a, b) => byCode(a.country, b.country) || byCode(a.timezone, b.timezone))

console.log(`[\n${rows.map((row) => JSON.stringify(row)).join(',\n')}\n]`)

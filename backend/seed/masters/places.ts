/*
 * Turns two compact texts into rows for countries, states and cities. The texts are taken apart by
 * regular expressions, so their punctuation is part of the data format. States and cities are tied
 * to their country by its code, which is the key in `STATES`, and not by a row id. Countries
 * without such a key simply have no states.
 */
import type { Records } from '../../engine/records'

/** Countries with code and dialling prefix. */
const COUNTRIES = `India IN 91, Australia AU 61, Bangladesh BD 880, Bhutan BT 975, France FR 33, Germany DE 49, Japan JP 81,
  Kenya KE 254, Malaysia MY 60, Nepal NP 977, Oman OM 968, Qatar QA 974, Singapore SG 65, South Africa ZA 27,
  Sri Lanka LK 94, United Arab Emirates AE 971, United Kingdom GB 44, United States US 1`

/** States with their cities, by country. */
const STATES: Record<string, string> = {
  IN: `Delhi DL: New Delhi, Dwarka, Rohini
    Gujarat GJ: Ahmedabad, Surat, Vadodara
    Haryana HR: Gurugram, Faridabad, Panipat
    Karnataka KA: Bengaluru, Mysuru, Hubballi
    Kerala KL: Kochi, Kozhikode, Thiruvananthapuram
    Maharashtra MH: Mumbai, Pune, Nagpur
    Rajasthan RJ: Jaipur, Jodhpur, Udaipur
    Tamil Nadu TN: Chennai, Coimbatore, Madurai
    Telangana TG: Hyderabad, Warangal, Nizamabad
    Uttar Pradesh UP: Lucknow, Kanpur, Noida
    West Bengal WB: Kolkata, Siliguri, Durgapur`,
  AE: `Abu Dhabi AZ: Abu Dhabi, Al Ain
    Dubai DU: Dubai`,
  GB: `England ENG: London, Manchester
    Scotland SCT: Edinburgh, Glasgow`,
  SG: 'Singapore SG: Singapore',
  US: `California CA: Los Angeles, San Francisco
    New York NY: New York, Buffalo`,
}

/** Adds the public lists of countries, states and cities. */
export function seedPlaces(records: Records) {
  for (const country of COUNTRIES.split(',')) {
    // The name takes all but the last two words, so "South Africa ZA 27" gives South Africa, ZA
    // and +27. The leading `\s*` swallows the line breaks in the text.
    const [, name, code, prefix] = /^\s*(.+) (\w+) (\d+)$/.exec(country) ?? []
    records.insert('countries', { code, name, prefix: `+${prefix}` })
  }
  for (const [country_code, states] of Object.entries(STATES)) {
    for (const state of states.split('\n')) {
      // "Uttar Pradesh UP: Lucknow, Kanpur, Noida" gives one state with the code UP and three
      // cities. Cities have no code of their own, so their name serves as one.
      const [, name, state_code, cities = ''] = /^\s*(.+) (\w+): (.+)$/.exec(state) ?? []
      records.insert('states', { code: state_code, name, country_code })
      for (const city of cities.split(', ')) {
        records.insert('cities', { code: city, name: city, country_code, state_code })
      }
    }
  }
}

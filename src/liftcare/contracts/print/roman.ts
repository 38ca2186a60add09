/**
 * Writes whole numbers as Roman numerals from value and letter pairs, which must stay in
 * descending order: 14 takes X, leaves 4, then takes IV.
 */
const FIGURES = [
  1000,
  'M',
  900,
  'CM',
  500,
  'D',
  400,
  'CD',
  100,
  'C',
  90,
  'XC',
  50,
  'L',
  40,
  'XL',
  10,
  'X',
  9,
  'IX',
  5,
  'V',
  4,
  'IV',
  1,
  'I',
]

/** Returns a whole number as a Roman numeral; empty for 0. */
export function getRoman(value: number): string {
  let text = ''
  let left = value
  for (let place = 0; place < FIGURES.length; place += 2) {
    const [worth, letters] = [Number(FIGURES[place]), String(FIGURES[place + 1])]
    text += letters.repeat(Math.floor(left / worth))
    left %= worth
  }
  return text
}

/** The parts of a building's address, with the names of places instead of ids. */
export interface BuildingAddress {
  plotno?: string | null
  streetsector?: string | null
  area?: string | null
  landmark?: string | null
  city_name?: string | null
  pincode?: string | null
  state_name?: string | null
  country?: string | null
}

type Part = [field: keyof BuildingAddress, mark: string]

const LINES: Part[][] = [
  [
    ['plotno', ', '],
    ['streetsector', ', '],
  ],
  [
    ['area', ', '],
    ['landmark', ', '],
    ['city_name', '-'],
    ['pincode', ', '],
  ],
  [
    ['state_name', ', '],
    ['country', '.'],
  ],
]

/** Returns an address in three lines. Missing parts are left out, together with their punctuation. */
export const addressLines = (address: BuildingAddress): string[] =>
  LINES.map((parts) =>
    parts
      .map(([field, mark]) => (address[field] ? address[field] + mark : ''))
      .join('')
      .trim(),
  )

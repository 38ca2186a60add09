/** The parts of a building's address, with the names of its places. */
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

/** An address in three lines; what is not known is left out together with its mark. */
export const addressLines = (address: BuildingAddress): string[] =>
  LINES.map((parts) =>
    parts
      .map(([field, mark]) => (address[field] ? address[field] + mark : ''))
      .join('')
      .trim(),
  )

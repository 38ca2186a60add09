interface PlainParts {
  brand?: string | null
  colors?: string | null
  packaging_unit?: string | null
  category?: string | null
}

/**
 * Returns "Brand/Part number/Packaging unit/Category" without missing parts. If the brand is missing, the
 * name starts with a slash.
 */
export const itemName = ({ brand, colors, packaging_unit, category }: PlainParts): string =>
  (brand ?? '') + [colors, packaging_unit, category].map((part) => (part ? `/${part}` : '')).join('')

/**
 * Returns a name as it is, then with the type of the item, and then with its classification too. Uploaded
 * items get a longer one if they would otherwise share their name.
 */
export function longerNames(name: string, type?: string, classification?: string): string[] {
  const withType = type ? `${name}/${type}` : name
  return [name, withType, classification ? `${withType}/${classification}` : withType]
}

interface ConfiguredParts {
  brand?: string | null
  colors?: string | null
  type?: string | null
  material?: string | null
}

/**
 * Returns the name for tenants with their own field labels, who name items by size: "D12 T 40 mm Rope Steel".
 */
export const sizedName = ({ brand, colors, type, material }: ConfiguredParts): string =>
  [brand && `D${brand}`, colors && ` T ${colors} mm`, type && ` ${type}`, material && ` ${material}`]
    .filter(Boolean)
    .join('')

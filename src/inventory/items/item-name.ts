interface PlainParts {
  brand?: string | null
  colors?: string | null
  packaging_unit?: string | null
  category?: string | null
}

/** "Brand/Part number/Packaging unit/Category"; what is missing leaves no sign behind, and the first sign stays. */
export const itemName = ({ brand, colors, packaging_unit, category }: PlainParts): string =>
  (brand ?? '') + [colors, packaging_unit, category].map((part) => (part ? `/${part}` : '')).join('')

interface ConfiguredParts {
  brand?: string | null
  colors?: string | null
  type?: string | null
  material?: string | null
}

/** The name for tenants with field labels of their own, whose items are told by their size: "D12 T40 mm Rope Steel". */
export const sizedName = ({ brand, colors, type, material }: ConfiguredParts): string =>
  [brand && `D${brand}`, colors && ` T ${colors} mm`, type && ` ${type}`, material && ` ${material}`]
    .filter(Boolean)
    .join('')

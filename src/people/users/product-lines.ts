import { sameId, type Id } from '@/kit/values/ids'

export interface Product {
  id: Id
  name: string
  code: string
}

/** Products that a user has from a certain date. A form always contains at least one line. */
export interface ProductLine {
  products: Id[]
  /** "YYYY-MM-DD" */
  effective_from: string | null
}

/** One product that a user is granted. */
export interface Grant {
  product_id: Id
  effective_from: string | null
  name?: string
  code?: string
}

export const blankLine = (): ProductLine => ({ products: [], effective_from: null })

const without = (products: readonly Product[], ids: readonly Id[]) => {
  const taken = new Set(ids.map(String))
  return products.filter(({ id }) => !taken.has(String(id)))
}

/** Returns the products that each line offers: those that no line above has taken. */
export function offeredProducts(products: readonly Product[], lines: readonly ProductLine[]): Product[][] {
  let left = [...products]
  return lines.map((line) => {
    const offered = left
    left = without(left, line.products)
    return offered
  })
}

/** Returns each chosen product once, with the date of the first line that contains it. */
export function collectGrants(lines: readonly ProductLine[], products: readonly Product[]): Grant[] {
  const grants = new Map<string, Grant>()
  for (const { products: chosen, effective_from } of lines) {
    for (const product_id of chosen) {
      if (grants.has(String(product_id))) continue
      const known = products.find(({ id }) => sameId(id, product_id))
      grants.set(String(product_id), { product_id, effective_from, name: known?.name, code: known?.code })
    }
  }
  return [...grants.values()]
}

/**
 * Copies one field of `pattern` into the lines, and keeps the other. Adds or drops lines to match `pattern`.
 */
export const copyLines = (
  pattern: readonly ProductLine[],
  lines: readonly ProductLine[],
  field: keyof ProductLine,
): ProductLine[] =>
  pattern.map((copied, place) => {
    const kept = lines[place] ?? blankLine()
    return field === 'products'
      ? { products: [...copied.products], effective_from: kept.effective_from }
      : { products: [...kept.products], effective_from: copied.effective_from }
  })

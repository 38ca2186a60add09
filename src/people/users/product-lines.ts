import { sameId, type Id } from '@/kit/values/ids'

/** A product of the tenant. */
export interface Product {
  id: Id
  name: string
  code: string
}

/** Products that a user gets from one day on. A form always holds at least one line. */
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

/** What each line offers: the products that no line above it holds. */
export function offeredProducts(products: readonly Product[], lines: readonly ProductLine[]): Product[][] {
  let left = [...products]
  return lines.map((line) => {
    const offered = left
    left = without(left, line.products)
    return offered
  })
}

/** Every chosen product once, from the date of the first line that holds it. */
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
 * Lines with one field taken from a pattern, place by place, and the other kept from the lines that were there; they
 * become as many as the pattern has.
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

/*
 * Runs the product line helpers on plain data, with no form or requests. Given and expected lines
 * are short strings that one parser turns into objects, so changing that notation affects nearly
 * all cases. Offers are compared as joined names, such as "BC" for products 2 and 3.
 */
import { expect, test } from 'vitest'
import { collectGrants, copyLines, offeredProducts, type ProductLine } from './product-lines'

const products = ['A', 'B', 'C'].map((name, index) => ({ id: index + 1, name, code: `CODE_${name}` }))

/** Converts "1,2 2030-01-01" into a line with the products 1 and 2 from that date. */
const line = (text: string): ProductLine => {
  // An empty text gives no products and no date. A leading space, as in " 2030-02-02", gives a
  // date without products.
  const [ids = '', day = null] = text.split(' ')
  return { products: ids.split(',').filter(Boolean).map(Number), effective_from: day }
}

test.each([
  { lines: ['', ''], offered: ['ABC', 'ABC'] },
  { lines: ['1,2', '', ''], offered: ['ABC', 'C', 'C'] },
  { lines: ['1', '3', ''], offered: ['ABC', 'BC', 'B'] },
  { lines: ['1,2,3', ''], offered: ['ABC', ''] },
  { lines: ['2', '2', ''], offered: ['ABC', 'AC', 'AC'] },
])('offers $offered for the lines $lines', ({ lines, offered }) => {
  const found = offeredProducts(products, lines.map(line))
  expect(found.map((list) => list.map(({ name }) => name).join(''))).toEqual(offered)
})

test('grants each product once, from the date of the first line that contains it', () => {
  // The string '1' repeats the number 1 from the line above, so ids must match as text for the
  // 2030 date to win.
  const lines = [line('2,1 2030-01-01'), { ...line('3 2031-01-01'), products: ['1', 3] }, line('')]
  expect(collectGrants(lines, products)).toEqual([
    { product_id: 2, effective_from: '2030-01-01', name: 'B', code: 'CODE_B' },
    { product_id: 1, effective_from: '2030-01-01', name: 'A', code: 'CODE_A' },
    { product_id: 3, effective_from: '2031-01-01', name: 'C', code: 'CODE_C' },
  ])
})

test.each([
  {
    field: 'products' as const,
    pattern: ['1 2030-01-01', '2 2030-02-02'],
    lines: ['3 2029-09-09'],
    copied: ['1 2029-09-09', '2'],
  },
  {
    field: 'effective_from' as const,
    pattern: ['1 2030-01-01', '2 2030-02-02'],
    lines: ['3 2029-09-09'],
    copied: ['3 2030-01-01', ' 2030-02-02'],
  },
  { field: 'products' as const, pattern: ['1'], lines: ['2 2029-09-09', '3'], copied: ['1 2029-09-09'] },
])('copying $field of $pattern to $lines gives $copied', ({ field, pattern, lines, copied }) => {
  const source = pattern.map(line)
  const result = copyLines(source, lines.map(line), field)
  expect(result).toEqual(copied.map(line))
  // Changing the result must leave the pattern intact, which fails if a copied line shares its
  // product array.
  result[0]!.products.push(9)
  expect(source).toEqual(pattern.map(line))
})

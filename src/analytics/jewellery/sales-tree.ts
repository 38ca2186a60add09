import type { TreeNode } from '@/kit/charts/tree-levels'
import { GRAMS } from './brands'

type Amount = number | string | null

interface CategoryRow {
  category: string
  grams: Amount
  sales: Amount
}

interface ClientRow extends CategoryRow {
  clientname: string
}

interface OrderRow {
  category: string
  clientname: string
  order_type: string
  count: Amount
}

interface DesignRow extends OrderRow {
  designtype: string
}

/** The sales of one metal by category, customer, type of order and type of design. */
export type SalesLevels = [CategoryRow[], ClientRow[], OrderRow[], DesignRow[]]

const rounded = (value: number) => Math.round(value * 100) / 100
const number = (value: Amount) => Number(value) || 0

/** Returns a colour that differs clearly from those next to it. */
const colorOf = (index: number) => `hsl(${Math.round(index * 137.5) % 360}, 65%, 78%)`

/** Returns the sales as a tree. Below the customers, it shows shares of all orders if the total is known. */
export function salesTree(
  [categories, clients, orders, designs]: SalesLevels,
  total: Amount | undefined,
  grams = GRAMS,
): TreeNode[] {
  const all = Number(total) || 0
  const share = (count: Amount) => (all ? rounded((number(count) * 100) / all) : undefined)
  const orderId = ({ category, clientname, order_type }: OrderRow) =>
    `${category}${clientname}${order_type}`.trim()
  return [
    ...categories.map((row, index) => ({
      id: row.category,
      name: `${row.category}\n${grams}${row.grams}`,
      value: rounded(number(row.sales)),
      color: colorOf(index),
    })),
    ...clients.map((row) => ({
      id: `${row.clientname}${row.category}`,
      name: `${row.clientname}\n${GRAMS}${row.grams}`,
      parent: row.category,
      value: number(row.sales),
    })),
    ...orders.map((row) => ({
      id: orderId(row),
      name: row.order_type,
      parent: `${row.clientname}${row.category}`,
      value: share(row.count),
    })),
    ...designs.map((row, index) => ({
      id: `id_${index}`,
      name: row.designtype,
      parent: orderId(row),
      value: share(row.count),
    })),
  ]
}

/** Returns what the market buys as a tree with only one level, the categories. */
export const marketTree = (rows: readonly { category: string; sales: Amount }[]): TreeNode[] =>
  rows.map(({ category, sales }, index) => ({
    id: category,
    name: category,
    value: rounded(number(sales)),
    color: colorOf(index),
  }))

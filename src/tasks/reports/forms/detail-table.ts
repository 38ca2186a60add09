import type { Column } from '@/kit/lists/record-rows'

type DetailRow = Record<string, unknown>

/**
 * Returns the table in an address, or null if there is none. Its headings were typed by users, so the cells
 * get separate keys.
 */
export function detailTable(text: unknown): { rows: DetailRow[]; columns: Column[] } | null {
  const records = parsed(text)
  if (!Array.isArray(records) || !records.every((record) => record instanceof Object)) return null
  const headings = [...new Set(records.flatMap((record: object) => Object.keys(record)))]
  return {
    rows: records.map((record: object, index) => ({
      id: index + 1,
      ...Object.fromEntries(
        headings.map((heading, place) => [`cell_${place}`, Reflect.get(record, heading)]),
      ),
    })),
    columns: headings.map((text, place) => ({ text, value: `cell_${place}`, sortable: false })),
  }
}

function parsed(text: unknown): unknown {
  try {
    return JSON.parse(String(text))
  } catch {
    return null
  }
}

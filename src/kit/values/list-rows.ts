// Helpers for the rows of lists. They do not change the lists that are passed to them.

/** Returns copies of the rows with their position, starting at 1. */
export const addserialnumber = <Row extends object, Field extends string = 'sno'>(
  rows: Row[],
  field: Field,
) => rows.map((row, index) => ({ ...row, [field]: index + 1 }) as Row & Record<Field, number>)

/** Returns the first row of each combination of the fields. 1 and "1" are the same. */
export function common_fn_distinct_array<Row extends object>(rows: Row[], fields: (keyof Row)[]): Row[] {
  const seen = new Set<string>()
  return rows.filter((row) => {
    const combination = JSON.stringify(fields.map((field) => String(row[field])))
    if (seen.has(combination)) return false
    seen.add(combination)
    return true
  })
}

export const global_totalCalculator = <Field extends string>(
  field: Field,
  rows: Partial<Record<Field, unknown>>[],
) => rows.reduce((total, row) => total + (Number(row[field]) || 0), 0)

export const global_removeByAttr = <Row extends object>(rows: Row[], field: keyof Row, value: unknown) =>
  rows.filter((row) => row[field] !== value)

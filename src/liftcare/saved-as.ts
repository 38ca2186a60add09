/** Returns the hint below a field for whole numbers, if something else would be saved than was typed. */
export function savedAs(typed: unknown, saved: number | null): string {
  const text = String(typed ?? '').trim()
  if (!text || text === String(saved)) return ''
  return saved === null ? 'Only a whole number can be saved' : `Saved as ${saved}`
}

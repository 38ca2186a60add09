/** A row that is being moved to another place in its list. */
export interface Move {
  from: number
  to: number
}

export function moved<Row>(rows: readonly Row[], { from, to }: Move): Row[] {
  const others = rows.filter((_, index) => index !== from)
  return [...others.slice(0, to), rows[from]!, ...others.slice(to)]
}

/** Returns the index of the place that a row is over when it has been dragged by `distance` pixels. */
export function placeUnder(heights: readonly number[], from: number, distance: number): number {
  let place = from
  let passed = 0
  const step = Math.sign(distance)
  while (heights[place + step] !== undefined && step !== 0) {
    const next = heights[place + step]!
    if (Math.abs(distance) < passed + next / 2) break
    passed += next
    place += step
  }
  return place
}

/** Returns how far each row is from its own place while one of them is being moved. */
export function shifts(heights: readonly number[], { from, to }: Move): number[] {
  const between = (index: number) => Math.min(from, to) <= index && index <= Math.max(from, to)
  const back = to > from ? -1 : 1
  const length = heights.reduce(
    (sum, height, index) => sum + (index !== from && between(index) ? height : 0),
    0,
  )
  return heights.map((_, index) => {
    if (index === from) return -back * length
    return between(index) ? back * heights[from]! : 0
  })
}

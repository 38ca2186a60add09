/** A percentage of a chart, from 0 to 100; null when there was nothing to judge. */
export interface Share {
  name: string
  value: number | null
}

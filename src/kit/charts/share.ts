/** A named percentage from 0 to 100; null if there was nothing to measure. */
export interface Share {
  name: string
  value: number | null
}

import type { BenchPage } from './bench-page'

/** Results by name: milliseconds, or kilobytes if the name begins with "kB". */
export type Figures = Record<string, number>

/** Something that users wait for. Each measurement begins with new sample data. */
export interface Measurement {
  title: string
  /** How many records there are, in ascending order. */
  sizes?: readonly number[]
  /** The highest allowed ratio of the time with the most records to the time with the fewest. */
  aim?: number
  /** The highest allowed results, by name. */
  most?: Figures
  /** The number of runs. The fastest one counts. */
  runs?: number
  /** Whether the platform owner is signed in, instead of a tenant's administrator. */
  byOwner?: boolean
  /** Saves the record with this number. */
  store?(page: BenchPage, number: number): void
  /** Prepares a measurement with this many records and returns the function that measures. */
  begin(page: BenchPage, size: number): Run | Promise<Run>
}

type Run = (run: number) => Figures | Promise<Figures>

import type { BenchPage } from './bench-page'

/** What has been measured once, by its name: milliseconds, unless the name begins with "kB". */
export type Figures = Record<string, number>

/** Something people wait for. It begins with fresh samples. */
export interface Measurement {
  title: string
  /** So many records there are, one number after the other. */
  sizes?: readonly number[]
  /** With many of them it may take so many times as long as with few. */
  aim?: number
  /** No more than this may come out in the end. */
  most?: Figures
  /** How often it is measured; the quickest time counts. */
  runs?: number
  /** It is about the platform owner, not about the administrator of a tenant. */
  byOwner?: boolean
  /** Stores the record with this number. */
  store?(page: BenchPage, number: number): void
  /** Makes ready what takes place with so many records, and answers with what is measured. */
  begin(page: BenchPage, size: number): Run | Promise<Run>
}

type Run = (run: number) => Figures | Promise<Figures>

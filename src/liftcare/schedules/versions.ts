export interface VersionEntry {
  version: number
  name: string
}

/** Returns the versions of a record, newest first, or only 0 (the latest) if it has none. */
export const versionsUpTo = (newest: number | null | undefined): VersionEntry[] =>
  newest
    ? Array.from({ length: newest }, (_, place) => {
        const version = newest - place
        return { version, name: place ? `V${version}` : `Latest (V${version})` }
      })
    : [{ version: 0, name: '0' }]

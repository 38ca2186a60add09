export interface VersionEntry {
  version: number
  name: string
}

/** The versions of a record, the newest first. 0 stands for a record without versions, and asks for the latest. */
export const versionsUpTo = (newest: number | null | undefined): VersionEntry[] =>
  newest
    ? Array.from({ length: newest }, (_, place) => {
        const version = newest - place
        return { version, name: place ? `V${version}` : `Latest (V${version})` }
      })
    : [{ version: 0, name: '0' }]

import { gzipSync } from 'node:zlib'
import type { Rolldown } from 'vite'

/** One file of the built client. */
export interface Piece {
  name: string
  /** As a server sends it: compressed. */
  size: number
  /** The source that it was built for; shared files have none. */
  source?: string
  /** Everything that was put into it. */
  modules: string[]
  /** What is loaded along with it, and what it may load later. */
  needs: string[]
  opens: string[]
}

const sourceOf = (id: string) => id.replace(/.*[\\/](?=src[\\/])/, '').replaceAll('\\', '/')

export const piecesOf = ({ output }: Rolldown.RolldownOutput): Piece[] =>
  output.map((file) =>
    file.type === 'asset'
      ? { name: file.fileName, size: gzipSync(file.source).length, modules: [], needs: [], opens: [] }
      : {
          name: file.fileName,
          size: gzipSync(file.code).length,
          source: file.facadeModuleId ? sourceOf(file.facadeModuleId) : undefined,
          modules: file.moduleIds.map(sourceOf),
          needs: [...file.imports, ...(file.viteMetadata?.importedCss ?? [])],
          opens: file.dynamicImports,
        },
  )

/** The files that are loaded for these sources. */
export function loadedFor(pieces: Piece[], sources: string[]): Set<Piece> {
  const loaded = new Set(sources.map((source) => pieces.find(({ modules }) => modules.includes(source))!))
  for (const { needs } of loaded)
    for (const name of needs) loaded.add(pieces.find((piece) => piece.name === name)!)
  return loaded
}

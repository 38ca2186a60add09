import { gzipSync } from 'node:zlib'
import type { Rolldown } from 'vite'

/** A file of the built client. */
export interface Piece {
  name: string
  /** In bytes, compressed as a server sends it. */
  size: number
  /** The source file that this file was built for. Shared files have none. */
  source?: string
  /** All source files that this file contains. */
  modules: string[]
  /** Names of the files that load together with this one. `opens` names those that it may load later. */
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

/** Returns all files that load for these sources. */
export function loadedFor(pieces: Piece[], sources: string[]): Set<Piece> {
  const loaded = new Set(sources.map((source) => pieces.find(({ modules }) => modules.includes(source))!))
  for (const { needs } of loaded)
    for (const name of needs) loaded.add(pieces.find((piece) => piece.name === name)!)
  return loaded
}

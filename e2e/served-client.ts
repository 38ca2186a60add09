import type { TestProject } from 'vitest/node'
import { installBrowser } from './browser'
import { serveBuiltClient } from './built-client'
import type { Piece } from './built-code'

declare module 'vitest' {
  interface ProvidedContext {
    port: number
    backendPort: number
    /** The files of the built client. */
    pieces: Piece[]
  }
}

/** Builds and serves the client once for all browser tests, and installs a browser if there is none. */
export default async function setUp(project: TestProject) {
  installBrowser()
  const client = await serveBuiltClient()
  project.provide('port', client.port)
  project.provide('backendPort', client.backend.port)
  project.provide('pieces', client.pieces)
  return client.close
}

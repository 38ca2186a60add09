import { rm } from 'node:fs/promises'
import { build, preview, type Rolldown } from 'vite'
import { startServer } from '../backend/serve'
import { piecesOf } from './built-code'

/** Builds the client for production and serves it with a new local back end. */
export async function serveBuiltClient() {
  const backend = await startServer({ port: 0 })
  const origin = `http://localhost:${backend.port}`
  Object.assign(process.env, {
    VITE_ENVIRONMENT: 'production',
    VITE_PRODUCTION_ORIGIN: origin,
    VITE_PRODUCTION_ANALYTICS_ORIGIN: `${origin}/analytics`,
    VITE_CONTENT_ORIGIN: origin,
    VITE_LIST_SERVICE_ORIGIN: origin,
  })
  const outDir = `.data/built-${process.pid}`
  // A test runner sets NODE_ENV to a different value, which would produce a larger development build.
  const { NODE_ENV } = process.env
  process.env.NODE_ENV = 'production'
  const built = await build({
    logLevel: 'warn',
    build: { outDir, emptyOutDir: true, reportCompressedSize: false },
  })
  process.env.NODE_ENV = NODE_ENV ?? ''
  const pages = await preview({
    logLevel: 'warn',
    preview: { port: 0, host: '127.0.0.1' },
    build: { outDir },
  })
  const address = pages.httpServer.address()
  if (typeof address !== 'object' || !address) throw new Error('The built client is not served')

  return {
    backend,
    pieces: piecesOf(built as Rolldown.RolldownOutput),
    port: address.port,
    async close() {
      await pages.close()
      await backend.close()
      await rm(outDir, { recursive: true, force: true })
    },
  }
}

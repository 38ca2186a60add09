/*
 * Starts a back end on a free port, builds a client that calls it, and leaves both running until
 * the caller uses the returned `close`.
 */
import { startServer } from '../backend/serve'
import { piecesOf } from './built-code'
import { serveBuild } from './served-build'

/** Builds the client for production and serves it with a new local back end. */
export async function serveBuiltClient() {
  const backend = await startServer({ port: 0 })
  const origin = `http://localhost:${backend.port}`
  // Set before the build, because Vite puts `VITE_` variables into the client's code while it
  // builds.
  Object.assign(process.env, {
    VITE_ENVIRONMENT: 'production',
    VITE_PRODUCTION_ORIGIN: origin,
    VITE_PRODUCTION_ANALYTICS_ORIGIN: `${origin}/analytics`,
    VITE_CONTENT_ORIGIN: origin,
    VITE_LIST_SERVICE_ORIGIN: origin,
  })
  const client = await serveBuild('built')

  return {
    backend,
    pieces: piecesOf(client.output),
    port: client.port,
    async close() {
      await client.close()
      await backend.close()
    },
  }
}

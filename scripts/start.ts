/*
 * Starts the back end and then the client's development server, one after the other by top-level
 * `await`. The back end's origin reaches the client in two ways: through environment variables and
 * through the plugin that forwards analytics calls. The addresses and sample accounts are printed
 * once both servers listen.
 */
import { createServer } from 'vite'
import { startServer } from '../backend/serve'
import { localServices } from './local-services'

/** Starts the local back end with sample data and the client, and prints their addresses. */
const backendPort = Number(process.env.BACKEND_PORT ?? 4001)
const pagePort = Number(process.env.PORT ?? 5173)
const backendOrigin = `http://localhost:${backendPort}`

const backend = await startServer({
  port: backendPort,
  file: `.data/sample-${backendPort}.sqlite`,
  withProposals: process.env.PROPOSALS !== 'off',
}).catch((error: NodeJS.ErrnoException) => {
  // Any other error ends the start. As `process.exit` does not return, `backend` is a running
  // server from here on.
  if (error.code !== 'EADDRINUSE') throw error
  console.error(`Port ${backendPort} is taken. Free it, or choose another one: BACKEND_PORT=4002 npm start`)
  process.exit(1)
})

// This must come before `createServer`, which reads the variables that begin with VITE_ while it
// resolves its configuration.
Object.assign(process.env, {
  // The environment "local" always uses port 4001. For any other port, set the origin.
  ...(backendPort === 4001
    ? { VITE_ENVIRONMENT: 'local' }
    : {
        VITE_ENVIRONMENT: 'development',
        VITE_DEVELOPMENT_ORIGIN: backendOrigin,
        VITE_DEVELOPMENT_ANALYTICS_ORIGIN: `${backendOrigin}/analytics`,
      }),
  VITE_CONTENT_ORIGIN: backendOrigin,
  VITE_LIST_SERVICE_ORIGIN: backendOrigin,
})

/**
 * With a cache folder for each port, clients that run side by side do not overwrite each other's
 * prepared dependencies.
 */
const server = await createServer({
  cacheDir: `node_modules/.vite/${pagePort}`,
  server: { port: pagePort },
  plugins: [localServices(backendOrigin)],
})
await server.listen()

/**
 * Read after listening, because Vite can move to another port if the wanted one is taken.
 */
const port = server.config.server.port
console.log(`
  Mirovane is running. Open:

    http://acme.localhost:${port}    the sample tenant
    http://admin.localhost:${port}   the platform owner

  Sign in with:
${backend.users.map((user) => `    ${user.tenant.padEnd(8)}${user.email.padEnd(28)}${user.password.padEnd(16)}${user.role}`).join('\n')}

  The data is kept in .data/; delete that folder to start afresh.
`)
if (backend.hasOldSamples) {
  console.warn(`  The sample data in .data/ is from another version: newer screens may be empty or missing in the menu.
  To get the new samples, stop, delete that folder and start again. What you have entered is lost with it.
`)
}

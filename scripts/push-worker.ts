import { readFile } from 'node:fs/promises'
import { transformWithOxc, type Plugin } from 'vite'

/** The file name under which the push service's library looks for its worker. */
const WORKER = 'firebase-messaging-sw.js'
const SOURCE = new URL('../src/frame/push/push-worker.ts', import.meta.url)

/** Returns the script of the push worker. A click on a message opens the client at this address. */
export async function workerScript(clientAddress: string): Promise<string> {
  const { code } = await transformWithOxc(await readFile(SOURCE, 'utf8'), 'push-worker.ts', {
    sourcemap: false,
  })
  return code.replaceAll('CLIENT_ADDRESS', JSON.stringify(clientAddress))
}

/** Serves the push worker next to the client, if there are push settings. */
export function pushWorker(): Plugin {
  let env: Record<string, string> = {}
  const script = () => workerScript(env.VITE_CLIENT_ADDRESS || '/')

  return {
    name: 'push-worker',
    configResolved(config) {
      env = config.env
    },
    configureServer(server) {
      if (!env.VITE_PUSH_PROJECT_ID) return
      server.middlewares.use(`/${WORKER}`, async (_request, response) => {
        response.setHeader('Content-Type', 'text/javascript').end(await script())
      })
    },
    async generateBundle() {
      if (!env.VITE_PUSH_PROJECT_ID) return
      this.emitFile({ type: 'asset', fileName: WORKER, source: await script() })
    },
  }
}

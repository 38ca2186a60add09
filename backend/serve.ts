import { createServer, type IncomingMessage } from 'node:http'
import { createBackend } from './backend'
import { sampleUsers } from './seed'

/** Thousands of ids may stand in one address. */
const LONGEST_HEAD = 512 * 1024
const LONGEST_BODY = 50 * 1024 * 1024

export async function startServer({ port, file }: { port: number; file?: string }) {
  const server = createServer({ maxHeaderSize: LONGEST_HEAD })
  await new Promise<void>((resolve, reject) => server.once('error', reject).listen(port, resolve))
  // Only who holds the port opens the file, so that two back ends never write the same one.
  const backend = createBackend({ file, log: (line) => console.warn(line) })
  server.on('request', async (request, response) => {
    const body = await readBody(request)
    if (!body) return void response.writeHead(413).end()
    const { method = 'GET', url = '/' } = request
    const answer = await backend.handle({ method, url, headers: readHeaders(request), body })
    response.writeHead(answer.status, answer.headers).end(answer.body)
  })

  const address = server.address()
  return {
    port: typeof address === 'object' && address ? address.port : port,
    users: sampleUsers,
    hasOldSamples: backend.hasOldSamples(),
    async close() {
      server.closeAllConnections()
      await new Promise((resolve) => server.close(resolve))
      backend.close()
    },
  }
}

const readHeaders = ({ headers }: IncomingMessage) =>
  Object.fromEntries(Object.entries(headers).map(([name, value]) => [name, String(value)]))

/** The whole body; nothing when it is too long. */
async function readBody(request: IncomingMessage): Promise<Buffer | undefined> {
  const parts: Buffer[] = []
  let length = 0
  for await (const part of request as AsyncIterable<Buffer>) {
    length += part.length
    if (length <= LONGEST_BODY) parts.push(part)
  }
  return length <= LONGEST_BODY ? Buffer.concat(parts) : undefined
}

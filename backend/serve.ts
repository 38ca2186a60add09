import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http'
import { promisify } from 'node:util'
import { brotliCompress, constants } from 'node:zlib'
import { createBackend } from './backend'
import { sampleUsers } from './seed'

/** An address can contain thousands of ids. */
const LONGEST_HEAD = 512 * 1024
const LONGEST_BODY = 50 * 1024 * 1024
/** Longer responses are sent compressed. */
const SHORT_TEXT = 2000
const TOO_LONG = JSON.stringify({ message: 'This is too much at once. Send fewer or smaller files.' })
const compress = promisify(brotliCompress)
const QUICKLY = { params: { [constants.BROTLI_PARAM_QUALITY]: 2 } }

/** Only requests from this machine are accepted, because the sample passwords are public. */
const LOOPBACKS = ['127.0.0.1', '::1']

interface Options {
  port: number
  file?: string
  withProposals?: boolean
}

export async function startServer({ port, file, withProposals }: Options) {
  const servers = await listen(port)
  // Opens the file only after taking the port, so that two back ends never write to the same one.
  const backend = createBackend({ file, log: (line) => console.warn(line), withProposals })
  const answer = async (request: IncomingMessage, response: ServerResponse) => {
    // No one is waiting for the response to an aborted upload.
    const body = await readBody(request).catch(() => null)
    if (body === null) return
    if (!body) return void response.writeHead(413, readableBy(request)).end(TOO_LONG)
    const { method = 'GET', url = '/' } = request
    const {
      status,
      headers,
      body: content,
    } = await backend.handle({ method, url, headers: readHeaders(request), body })
    const accepted = String(request.headers['accept-encoding'])
    if (typeof content !== 'string' || content.length <= SHORT_TEXT || !accepted.includes('br')) {
      return void response.writeHead(status, headers).end(content)
    }
    const packed = await compress(content, QUICKLY)
    response.writeHead(status, { ...headers, 'Content-Encoding': 'br' }).end(packed)
  }
  for (const server of servers) server.on('request', answer)

  return {
    port: portOf(servers[0]),
    users: sampleUsers,
    hasOldSamples: backend.hasOldSamples(),
    insert: backend.insert,
    async close() {
      for (const server of servers) await stop(server)
      backend.close()
    },
  }
}

/** Starts a server for each address by which this machine reaches itself, all on the same port. */
async function listen(port: number): Promise<Server[]> {
  const servers: Server[] = []
  for (const host of LOOPBACKS) {
    const server = createServer({ maxHeaderSize: LONGEST_HEAD })
    try {
      await new Promise<void>((resolve, reject) =>
        server.once('error', reject).listen(portOf(servers[0]) || port, host, resolve),
      )
      servers.push(server)
    } catch (error) {
      const { code } = error as NodeJS.ErrnoException
      // This machine has no IPv6.
      if (servers.length && (code === 'EADDRNOTAVAIL' || code === 'EAFNOSUPPORT')) continue
      for (const open of servers) await stop(open)
      throw error
    }
  }
  return servers
}

function portOf(server?: Server): number {
  const address = server?.address()
  return typeof address === 'object' && address ? address.port : 0
}

async function stop(server: Server) {
  server.closeAllConnections()
  await new Promise((resolve) => server.close(resolve))
}

/** Returns the headers that let a page of another origin read an error message. */
const readableBy = ({ headers }: IncomingMessage) => ({
  'Access-Control-Allow-Origin': headers.origin ?? '*',
  'Content-Type': 'application/json; charset=utf-8',
})

const readHeaders = ({ headers }: IncomingMessage) =>
  Object.fromEntries(Object.entries(headers).map(([name, value]) => [name, String(value)]))

/** Returns the whole body, or undefined if it is too long. */
async function readBody(request: IncomingMessage): Promise<Buffer | undefined> {
  const parts: Buffer[] = []
  let length = 0
  for await (const part of request as AsyncIterable<Buffer>) {
    length += part.length
    if (length <= LONGEST_BODY) parts.push(part)
  }
  return length <= LONGEST_BODY ? Buffer.concat(parts) : undefined
}

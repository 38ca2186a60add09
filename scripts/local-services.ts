import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Plugin } from 'vite'
import { ANALYTICS_ADDRESSES } from '../src/frame/requests/request-address'

/** Matches analytics calls. If no origin is set for them, they are sent relative to the open page. */
const ANALYTICS_CALL = new RegExp(
  `/(${[...ANALYTICS_ADDRESSES, 'overall_insert_analytics'].join('|')})(\\?.*)?$`,
)

/** Forwards analytics calls to the local back end, and redirects `localhost` to the sample tenant. */
export const localServices = (backendOrigin: string): Plugin => ({
  name: 'local-services',
  configureServer(server) {
    server.middlewares.use((request, response, next) => {
      const call = ANALYTICS_CALL.exec(request.url ?? '')
      if (call && request.headers['sec-fetch-dest'] !== 'document') {
        return void forward(request, response, `${backendOrigin}/analytics/api/${call[1]}${call[2] ?? ''}`)
      }
      const port = /^localhost(:\d+)?$/.exec(request.headers.host ?? '')
      if (port && request.headers['sec-fetch-dest'] === 'document') {
        // The first part of the host name determines the tenant.
        return void response
          .writeHead(302, { Location: `http://acme.localhost${port[1] ?? ''}${request.url}` })
          .end()
      }
      next()
    })
  },
})

async function forward(request: IncomingMessage, response: ServerResponse, address: string) {
  try {
    const body: Buffer[] = []
    for await (const chunk of request) body.push(chunk as Buffer)
    const answer = await fetch(address, {
      method: request.method,
      headers: {
        Authorization: request.headers.authorization ?? '',
        'Content-Type': request.headers['content-type'] ?? 'application/json',
      },
      body: body.length ? Buffer.concat(body) : undefined,
    })
    response.writeHead(answer.status, { 'Content-Type': 'application/json', 'Cache-Control': 'no-store' })
    response.end(await answer.text())
  } catch {
    response.writeHead(502).end()
  }
}

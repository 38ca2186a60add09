import type { BrowserContext, Page } from 'playwright-core'
import { createBackend } from '../backend/backend'
import type { BackendResponse } from '../backend/engine/request'

/** Changes a response on its way to the client. */
export type Alteration = (answer: BackendResponse) => BackendResponse

/** Starts a back end in the test's own process, where the test can see which requests write data. */
export function answeringBackend(origin: string) {
  let written = 0
  const backend = createBackend({
    log: (line) => console.warn(line),
    keeper: { load() {}, save: ({ length }) => void (written += length), close() {} },
  })

  /** Answers a page's requests in place of the back end that the client was built for. */
  return (
    browser: BrowserContext | Page,
    alter: Alteration,
    wrote: (request: string) => void = () => {},
    withProposals = true,
  ) =>
    browser.route(`${origin}/**`, async (route) => {
      const request = route.request()
      const { pathname, search } = new URL(request.url())
      const before = written
      const asked = {
        method: request.method(),
        url: pathname + search,
        headers: request.headers(),
        body: request.postDataBuffer() ?? undefined,
      }
      const answering = backend.handle(asked, withProposals)
      if (written > before) wrote(`${request.method()} ${pathname}`)
      const { status, headers, body } = alter(await answering)
      await route.fulfill({ status, headers, body: typeof body === 'string' ? body : Buffer.from(body) })
    })
}

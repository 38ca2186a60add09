import type { BrowserContext, Page } from 'playwright-core'
import { createBackend } from '../backend/backend'
import type { BackendResponse } from '../backend/engine/request'

/** What becomes of an answer on its way to the client. */
export type Alteration = (answer: BackendResponse) => BackendResponse

/** A back end in the process of the test: it knows which request of which page has written something. */
export function answeringBackend(origin: string) {
  let written = 0
  const backend = createBackend({
    log: (line) => console.warn(line),
    keeper: { load() {}, save: ({ length }) => void (written += length), close() {} },
  })

  /** Answers in place of the back end for which the client was built. */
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

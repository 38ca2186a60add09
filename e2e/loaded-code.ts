import { gzipSync } from 'node:zlib'
import type { Page } from 'playwright-core'

/** Scripts and styles that a page has loaded: their compressed size in bytes, by address. */
export type LoadedCode = Map<string, number>

/** Returns a function that lists the code a page has loaded since this call. */
export function watchCode(page: Page): () => Promise<LoadedCode> {
  const sizes = new Map<string, Promise<number>>()
  page.on('response', (response) => {
    const address = new URL(response.url()).pathname
    if (!/\.(js|css)$/.test(address) || sizes.has(address)) return
    sizes.set(
      address,
      response.body().then((body) => gzipSync(body).length),
    )
  })
  return async () =>
    new Map(await Promise.all([...sizes].map(async ([address, size]) => [address, await size] as const)))
}

export const bytesOf = (code: LoadedCode) => [...code.values()].reduce((sum, size) => sum + size, 0)

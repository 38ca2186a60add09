import { rm } from 'node:fs/promises'
import { build, preview, type Rolldown, type UserConfig } from 'vite'

/** Builds pages for production and serves them. A unique `name` keeps parallel builds apart. */
export async function serveBuild(name: string, options: UserConfig['build'] = {}) {
  const outDir = `.data/${name}-${process.pid}`
  // A test runner sets NODE_ENV to a different value, which would produce a larger development build.
  const { NODE_ENV } = process.env
  process.env.NODE_ENV = 'production'
  const built = await build({
    logLevel: 'warn',
    build: { ...options, outDir, emptyOutDir: true, reportCompressedSize: false },
  })
  process.env.NODE_ENV = NODE_ENV ?? ''
  const pages = await preview({
    logLevel: 'warn',
    preview: { port: 0, host: '127.0.0.1' },
    build: { outDir },
  })
  const address = pages.httpServer.address()
  if (typeof address !== 'object' || !address) throw new Error('The built pages are not served')

  return {
    output: built as Rolldown.RolldownOutput,
    port: address.port,
    async close() {
      await pages.close()
      await rm(outDir, { recursive: true, force: true })
    },
  }
}

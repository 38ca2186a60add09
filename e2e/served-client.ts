import type { TestProject } from 'vitest/node'
import { serveBuiltClient } from './built-client'

declare module 'vitest' {
  interface ProvidedContext {
    port: number
    backendPort: number
  }
}

/** One built client serves all tests in the browser. */
export default async function setUp(project: TestProject) {
  const client = await serveBuiltClient()
  project.provide('port', client.port)
  project.provide('backendPort', client.backend.port)
  return client.close
}

/*
 * Tests the server over real connections instead of calling its functions. Each test starts its
 * own server on port 0, which makes the system pick a free port, and closes it at the end.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { connect } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { sampleUsers } from './seed'
import { startServer } from './serve'

test('keeps the data after a restart, and lets other origins read responses', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'backend-'))
  const file = join(folder, 'data.sqlite')
  // Both starts use the same file, so whatever the second server knows must have come from disk.
  const open = async () => {
    const server = await startServer({ port: 0, file })
    const send = (address: string, options?: RequestInit) =>
      fetch(`http://localhost:${server.port}${address}`, options)
    return { server, send }
  }
  const first = await open()
  const headers: Record<string, string> = {
    'Content-Type': 'application/json',
    Origin: 'http://acme.localhost',
  }
  const user = JSON.stringify({ ...sampleUsers[0], prefix: 'acme' })
  const signedIn = await first.send('/api/sessions/login', { method: 'POST', headers, body: user })
  expect(signedIn.headers.get('access-control-allow-origin')).toBe('http://acme.localhost')
  // Later requests share this object, so they are all signed in. The token is used after the
  // restart too, which shows that sessions are kept as well as regions.
  headers.Authorization = `Bearer ${((await signedIn.json()) as { token: string }).token}`
  const region = JSON.stringify({ region: { name: 'Kept' } })
  await first.send('/tapi/region', { method: 'POST', headers, body: region })
  // The first server must release the file before the second one opens it.
  await first.server.close()

  const second = await open()
  // The region was saved as "Kept" but is looked up as "kept", and one match is expected.
  const answer = await second.send('/tapi/validate_region/kept/1', { headers })
  expect(((await answer.json()) as { data: unknown[] }).data).toHaveLength(1)
  await second.server.close()
  rmSync(folder, { recursive: true })
}, 20_000)

test('accepts requests from this machine only, and survives an aborted upload', async () => {
  const server = await startServer({ port: 0 })
  const ask = (host: string) =>
    fetch(`http://${host}:${server.port}/country_list`).then(({ status }) => status)

  await new Promise<void>((resolve) => {
    // The request announces 9000 bytes but sends only four, so the server is still waiting for the
    // body when the connection is cut. The pauses give it time to start reading and then to notice
    // the loss.
    const upload = connect(server.port, '127.0.0.1', () => {
      upload.write(
        'POST /tapi/image_upload_base_object HTTP/1.1\r\nHost: x\r\nContent-Length: 9000\r\n\r\nhalf',
      )
      setTimeout(() => upload.destroy(), 50)
    })
    upload.on('close', () => setTimeout(resolve, 50))
  })

  // These answers also show that the server is still running after the aborted upload. The machine
  // needs IPv6 for the last address.
  expect(await Promise.all(['127.0.0.1', 'localhost', '[::1]'].map(ask))).toEqual([200, 200, 200])
  // Another address of the same machine, like the one that the network would use.
  await expect(ask('127.0.0.2')).rejects.toThrow()
  await server.close()
})

test('a page of another origin can read that its upload is too large', async () => {
  const server = await startServer({ port: 0 })
  // The body is one megabyte over the limit of 50. The server reads it to the end, dropping what
  // exceeds the limit, and only then answers.
  const answer = await fetch(`http://localhost:${server.port}/tapi/image_upload_base_object`, {
    method: 'POST',
    headers: { Origin: 'http://acme.localhost' },
    body: new Uint8Array(51 * 1024 * 1024),
  })
  expect([answer.status, answer.headers.get('access-control-allow-origin')]).toEqual([
    413,
    'http://acme.localhost',
  ])
  expect(await answer.json()).toMatchObject({ message: expect.stringContaining('fewer or smaller') })
  await server.close()
})

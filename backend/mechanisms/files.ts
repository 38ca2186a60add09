import type { BackendResponse } from '../backend'
import type { Records } from '../engine/records'
import { Refusal } from '../engine/refusal'

/** A stored file with its own media type, which a browser neither guesses again nor opens as a page. */
export function sendFile(
  records: Records,
  [name = '']: string[],
  headers: Record<string, string>,
): BackendResponse {
  const file = records.where('uploads', { name }).at(-1)
  if (!file) throw new Refusal(404, 'There is no such file')
  return {
    status: 200,
    headers: {
      ...headers,
      'Content-Type': String(file.media_type),
      'X-Content-Type-Options': 'nosniff',
      'Content-Security-Policy': "default-src 'none'; sandbox",
    },
    body: Buffer.from(String(file.content), 'base64'),
  }
}

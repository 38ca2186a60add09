import type { SentFile } from '../engine/multipart'
import type { Records } from '../engine/records'
import { Refusal } from '../engine/refusal'
import { decoded, type BackendResponse } from '../engine/request'
import { COMMON } from '../engine/store'
import { same } from '../engine/values'
import { placeOf } from '../session/sessions'

/** For each type of picture, a check of its first bytes. */
const PICTURES: Record<string, (content: Buffer) => boolean> = {
  'image/png': (content) => content.subarray(1, 4).toString('latin1') === 'PNG',
  'image/jpeg': (content) => content[0] === 0xff && content[1] === 0xd8,
  'image/gif': (content) => content.subarray(0, 4).toString('latin1') === 'GIF8',
  'image/webp': (content) => content.subarray(8, 12).toString('latin1') === 'WEBP',
}

/** Media types by file extension. All other files are only offered for download. */
const TYPES: Record<string, string> = {
  png: 'image/png',
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  gif: 'image/gif',
  webp: 'image/webp',
  pdf: 'application/pdf',
  txt: 'text/plain; charset=utf-8',
  csv: 'text/csv; charset=utf-8',
  mp4: 'video/mp4',
  mp3: 'audio/mpeg',
}

/**
 * Saves a file under its name, without folders, and returns that name. A file that the same user has uploaded
 * under this name is replaced, unless `keeps` is set: then the new file gets a different name.
 */
export function storeFile(
  records: Records,
  { name: sent, content }: Pick<SentFile, 'name' | 'content'>,
  { keeps = false } = {},
): string {
  let name = sent.split(/[\\/]/).at(-1)?.trim() ?? ''
  if (!name || name === '.' || name === '..' || /[\u0000-\u001f]/.test(name)) {
    throw new Refusal(422, 'The name of the file is not valid. Rename it, and try again.')
  }
  const ending = name.split('.').at(-1)?.toLowerCase() ?? ''
  const media_type = Object.hasOwn(TYPES, ending) ? String(TYPES[ending]) : 'application/octet-stream'
  const isPicture = PICTURES[media_type]
  if (isPicture && !isPicture(content))
    throw new Refusal(422, 'The file is not a valid picture. Choose another one.')

  if (keeps) name = freeName(records, name)
  const fields = { name, media_type, tenant: records.tenant, content: content.toString('base64') }
  const [known] = records.where('uploads', { name, tenant: records.tenant })
  if (known && content.equals(PLACEHOLDER)) return name
  if (known && known.content !== fields.content && !same(known.created_by, records.author))
    throw new Refusal(
      403,
      'Someone else has already uploaded a file with this name. Rename yours, and try again.',
    )
  if (known) records.update('uploads', known.id, fields)
  else records.insert('uploads', fields)
  return name
}

/** Returns a name that is not taken yet: "lift (2).png" if there is a "lift.png". */
function freeName(records: Records, name: string): string {
  const dot = name.lastIndexOf('.')
  const [stem, ending] = dot > 0 ? [name.slice(0, dot), name.slice(dot)] : [name, '']
  let free = name
  for (let number = 2; records.where('uploads', { name: free, tenant: records.tenant }).length; number++)
    free = `${stem} (${number})${ending}`
  return free
}

/** A picture of one grey pixel. */
const PLACEHOLDER = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAAAAAA6fptVAAAACklEQVR4nGM4AwAAzgDN1GaQsAAAAABJRU5ErkJggg==',
  'base64',
)

/** Saves a grey pixel in place of a picture on the web. Nothing is downloaded, and no file replaced. */
export function storePlaceholder(records: Records, address: unknown, options?: { keeps: boolean }): string {
  const path = /^https?:\/\/[^/]+\/([^?#]+)/.exec(String(address))?.[1]
  if (!path) throw new Refusal(422, 'This is not the web address of a picture.')
  return storeFile(records, { name: decoded(path), content: PLACEHOLDER }, options)
}

/** Sends a stored file. Its headers stop browsers from guessing a different type or running scripts. */
export function sendFile(
  records: Records,
  [name = '']: string[],
  page: string | undefined,
  headers: Record<string, string>,
): BackendResponse {
  const files = records.where('uploads', { name })
  // Tenants can use the same file names, so the page that sends the request decides whose file is meant.
  // Files of the platform owner are open to all tenants.
  const prefix = /^https?:\/\/([\w-]+)\./.exec(page ?? '')?.[1]
  const tenant = prefix && placeOf(records, prefix)
  const file =
    files.find((row) => row.tenant === tenant) ??
    files.findLast((row) => !tenant || tenant === COMMON || row.tenant === COMMON)
  if (!file) throw new Refusal(404, 'This file does not exist.')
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

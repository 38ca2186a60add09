/**
 * Splits a multipart body held in memory at its boundary and sorts the parts into text fields and
 * files by whether their head has a filename.
 */
export interface SentFile {
  field: string
  name: string
  mediaType: string
  content: Buffer
}

/** Reads the fields and files of a multipart form. */
export function readMultipart(body: Buffer, contentType: string) {
  const boundary = /boundary="?([^";]+)/.exec(contentType)?.[1] ?? ''
  const fields: Record<string, string> = Object.create(null) as Record<string, string>
  const files: SentFile[] = []
  const delimiter = Buffer.from(`--${boundary}`)

  let start = body.indexOf(delimiter)
  while (start >= 0) {
    const end = body.indexOf(delimiter, start + delimiter.length)
    // The closing delimiter has no successor, which ends the loop.
    if (end < 0) break
    // The 2 bytes cut at each end are the line breaks around the part.
    const part = body.subarray(start + delimiter.length + 2, end - 2)
    const gap = part.indexOf('\r\n\r\n')
    const head = part.subarray(0, gap).toString('utf8')
    const content = part.subarray(gap + 4)
    const field = /[; ]name="([^"]*)"/.exec(head)?.[1] ?? ''
    const name = /filename="([^"]*)"/.exec(head)?.[1]
    if (name === undefined) fields[field] = content.toString('utf8')
    else files.push({ field, name, mediaType: /content-type:\s*(\S+)/i.exec(head)?.[1] ?? '', content })
    start = end
  }
  return { fields, files }
}

/** Returns form data as the bytes that a browser would send. */
export async function multipart(form: FormData): Promise<{ type: string; bytes: Uint8Array }> {
  const boundary = 'form-boundary'
  const parts: Buffer[] = []
  for (const [name, value] of form.entries()) {
    const file = typeof value !== 'string'
    const head =
      `--${boundary}\r\nContent-Disposition: form-data; name="${name}"` +
      (file ? `; filename="${value.name}"\r\nContent-Type: ${value.type || 'application/octet-stream'}` : '')
    parts.push(Buffer.from(`${head}\r\n\r\n`))
    parts.push(file ? Buffer.from(await value.arrayBuffer()) : Buffer.from(value), Buffer.from('\r\n'))
  }
  parts.push(Buffer.from(`--${boundary}--\r\n`))
  return { type: `multipart/form-data; boundary=${boundary}`, bytes: Buffer.concat(parts) }
}

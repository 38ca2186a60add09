const CRORE = 10_000_000

/** Returns a whole amount in English words. A hundred crore and more are counted in crores. */
export async function amountInWords(amount: number): Promise<string> {
  const { toWords } = await import('to-words/en-IN')
  if (amount < 100 * CRORE) return toWords(amount)
  const rest = amount % CRORE
  return [toWords(Math.floor(amount / CRORE)), 'Crore', ...(rest ? [toWords(rest)] : [])].join(' ')
}

/** The width of a dot in pixels, large enough to be sharp on paper. */
const DOT = 6

/** Returns the picture of a QR code with this text. */
export async function codePicture(text: string): Promise<string> {
  const { encode } = await import('uqr')
  const { data, size } = encode(text)
  const canvas = document.createElement('canvas')
  canvas.width = canvas.height = size * DOT
  const pen = canvas.getContext('2d')!
  pen.fillStyle = 'white'
  pen.fillRect(0, 0, canvas.width, canvas.height)
  pen.fillStyle = 'black'
  data.forEach((row, y) => row.forEach((isDark, x) => isDark && pen.fillRect(x * DOT, y * DOT, DOT, DOT)))
  return canvas.toDataURL('image/png')
}

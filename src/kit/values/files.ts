/** A file as the back end keeps it inside a record. */
export interface Attachment {
  file_name: string
  /** The content as a data address ("data:image/png;base64,…"). */
  content_binary: string
}

/** Pictures that a browser only draws. An SVG may carry scripts and counts as a document. */
const PICTURE = /^data:image\/(?:png|jpe?g|gif|webp|bmp|avif)[;,]/i

export const isPicture = ({ content_binary }: Attachment) => PICTURE.test(content_binary)

/** An address to save the file from. Only a data address will do: anything else could run or lead away. */
export const savingAddress = ({ content_binary }: Attachment) =>
  /^data:/i.test(content_binary) ? content_binary : undefined

export const readAttachment = (file: File) =>
  new Promise<Attachment>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve({ file_name: file.name, content_binary: String(reader.result) })
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(file)
  })

/** Hands a file to the user as a download. */
export function saveFile(file: Blob, name: string): void {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(file)
  link.download = name
  link.click()
  // The browser goes on reading for a while after the press.
  setTimeout(() => URL.revokeObjectURL(link.href), 10_000)
}

/** The longest side of a photo that is looked at on a screen. */
const PHOTO = 1920

/** A picture that is no longer on either side than so many pixels. What scales it loads with the first one. */
export const scaledTo = async (longestSide: number, file: File) =>
  (await import('./pictures')).scaledDown(file, longestSide)

/**
 * A file that goes out with a record: photos as large as a screen, since those of a camera would take minutes on the way.
 * Moving pictures, drawings and what the browser cannot draw stay as they are, like all other files.
 */
export const shrinkPhoto = async (file: File): Promise<File> =>
  /^image\/(?!gif|svg)/.test(file.type) ? scaledTo(PHOTO, file).catch(() => file) : file

const megabytes = (bytes: number) => bytes / 1024 / 1024

/** Whether a file is of a kind named in an `accept` list such as "image/*,.pdf". */
function isAccepted({ name, type }: File, accept: string) {
  const kinds = accept.split(',').map((kind) => kind.trim().toLowerCase())
  return kinds.some((kind) => {
    if (kind.startsWith('.')) return name.toLowerCase().endsWith(kind)
    return kind.endsWith('/*') ? type.startsWith(kind.slice(0, -1)) : type === kind
  })
}

/** Why a file cannot be attached, or undefined. Dropped files and some phones pass by the chooser's own filter. */
export function refusal(file: File, accept: string | undefined, maxSize: number) {
  if (accept && !isAccepted(file, accept)) return `${file.name} is not a kind of file that can be added here`
  if (megabytes(file.size) > maxSize) return `${file.name} is larger than ${maxSize} MB`
}

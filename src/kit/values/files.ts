import type { PictureSize } from './pictures'

/** A file as it is stored in a record. */
export interface Attachment {
  file_name: string
  /** The content as a data URL ("data:image/png;base64,…"). */
  content_binary: string
}

/** Pictures that are safe to display. An SVG may contain scripts, so it is treated as a document. */
const PICTURE = /^data:image\/(?:png|jpe?g|gif|webp|bmp|avif)[;,]/i

export const isPicture = ({ content_binary }: Attachment) => PICTURE.test(content_binary)

/**
 * Returns the address from which to download a file. Only data URLs are safe: others could run scripts or
 * lead elsewhere.
 */
export const savingAddress = ({ content_binary }: Attachment) =>
  /^data:/i.test(content_binary) ? content_binary : undefined

export const readAttachment = (file: File) =>
  new Promise<Attachment>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve({ file_name: file.name, content_binary: String(reader.result) })
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(file)
  })

/** Downloads a file. */
export function saveFile(file: Blob, name: string): void {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(file)
  link.download = name
  link.click()
  // The browser may still be reading the file after the click.
  setTimeout(() => URL.revokeObjectURL(link.href), 10_000)
}

/** The longest side of a photo for viewing on a screen, in pixels. */
const PHOTO = 1920
/** The width that long screenshots keep, so that their text can be read. */
const SCREENSHOT = 1080
/** Text in smaller photos can no longer be read. */
const SMALLEST_PHOTO = 480

/** Scales a picture down to a size. Loads the code for it when first used. */
export const scaledTo = async (size: PictureSize, file: File) =>
  (await import('./pictures')).scaledDown(file, size)

/**
 * Scales a photo down to the size of a screen, because photos from a camera would take minutes to upload. GIF
 * and SVG files, pictures that the browser cannot read, and files of other kinds stay as they are.
 */
export const shrinkPhoto = async (file: File): Promise<File> =>
  isPhoto(file) ? scaledTo({ longest: PHOTO, other: SCREENSHOT }, file).catch(() => file) : file

const isPhoto = ({ type }: File) => /^image\/(?!gif|svg)/.test(type)

/**
 * Scales a photo down step by step until its file has at most `most` bytes. Files that are small enough, and
 * those that `shrinkPhoto` leaves alone, stay as they are.
 */
export async function photoWithin(most: number, file: File): Promise<File> {
  let light = file
  for (let side = PHOTO; light.size > most && isPhoto(file) && side >= SMALLEST_PHOTO; side *= 0.75)
    light = await scaledTo({ longest: Math.round(side) }, file).catch(() => file)
  return light
}

const megabytes = (bytes: number) => bytes / 1024 / 1024

/** Whether a file matches an `accept` list such as "image/*,.pdf". */
function isAccepted({ name, type }: File, accept: string) {
  const kinds = accept.split(',').map((kind) => kind.trim().toLowerCase())
  return kinds.some((kind) => {
    if (kind.startsWith('.')) return name.toLowerCase().endsWith(kind)
    return kind.endsWith('/*') ? type.startsWith(kind.slice(0, -1)) : type === kind
  })
}

/**
 * Returns why a file cannot be attached, or undefined. Needed because dropped files do not pass through the
 * file chooser, and some phones ignore its filter.
 */
export function refusal(file: File, accept: string | undefined, maxSize: number) {
  if (accept && !isAccepted(file, accept)) return `${file.name} is not a kind of file that can be added here`
  if (megabytes(file.size) > maxSize) return `${file.name} is larger than ${maxSize} MB`
}

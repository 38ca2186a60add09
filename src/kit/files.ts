/** A file as the back end keeps it inside a record. */
export interface Attachment {
  file_name: string
  /** The content as a data address ("data:image/png;base64,…"). */
  content_binary: string
}

/** Pictures that a browser only draws; an SVG may carry scripts and links and is treated as a document. */
const PICTURE = /^data:image\/(?:png|jpe?g|gif|webp|bmp|avif);/i

export const isPicture = ({ content_binary }: Attachment) => PICTURE.test(content_binary)

export const readAttachment = (file: File) =>
  new Promise<Attachment>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve({ file_name: file.name, content_binary: String(reader.result) })
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(file)
  })

import { runChain } from '@/kit/requests/chain'
import { addresses } from '@/settings'
import { $papi } from '../requests/http'
import { global_getNowTime } from '@/kit/values/made-names'

// Records only hold the names of their documents. The files are uploaded separately.

/** Returns the name for saving a file: its kind, such as "pan_img", the time and the original name. */
export const documentName = (kind: string, file: File, now?: Date) =>
  `${global_getNowTime(kind, now)}_${file.name}`

/** Returns the original name of an uploaded file. */
export const ownNameOf = (name: string) => name.replace(/^[a-z]+_img(?:_\d+){7}_/, '')

/** Whether a file is an image that can be shown safely. Other files could contain scripts. */
export const isPictureName = (name: string) => /\.(?:png|jpe?g|gif|webp|bmp|avif)$/i.test(name)

export const documentAddress = (name: string) => addresses.$imgurl_original + encodeURIComponent(name)

/** Uploads a file under the name that its record holds. */
export function uploadDocument(name: string, file: File) {
  const body = new FormData()
  body.append('imageupload', file, name)
  return $papi.post('image_upload_base_object', body)
}

/**
 * Uploads the files chosen for the documents of a record, each on its own and in the background. If one
 * fails, a message offers to try again.
 */
export function sendDocuments<Field extends string>(
  record: Readonly<Record<Field, unknown>>,
  files: Readonly<Partial<Record<Field, File | null>>>,
): void {
  for (const [field, file] of Object.entries(files) as [Field, File | null][]) {
    const name = record[field]
    if (!file || typeof name !== 'string') continue
    const run = () => uploadDocument(name, file)
    void runChain([{ failure: `The file ${file.name} was not saved.`, run }], name)
  }
}

import { runChain } from '@/kit/requests/chain'
import { addresses } from '@/settings'
import { $papi } from '../requests/http'
import { global_getNowTime } from '@/kit/values/made-names'

/** Records name their documents; the files themselves are stored apart, each under its name. */

/** The name under which a file is stored: its kind, such as "pan_img", when it was chosen, and its own name. */
export const documentName = (kind: string, file: File, now?: Date) =>
  `${global_getNowTime(kind, now)}_${file.name}`

/** What people have called a stored file. */
export const ownNameOf = (name: string) => name.replace(/^[a-z]+_img(?:_\d+){7}_/, '')

/** Only these are shown; anything else could be a page with a will of its own. */
export const isPictureName = (name: string) => /\.(?:png|jpe?g|gif|webp|bmp|avif)$/i.test(name)

export const documentAddress = (name: string) => addresses.$imgurl_original + encodeURIComponent(name)

/**
 * Stores the files chosen for the documents of a record, each by itself. Nobody has to wait: what fails is told, and can be
 * repeated from its message.
 */
export function sendDocuments<Field extends string>(
  record: Readonly<Record<Field, unknown>>,
  files: Readonly<Partial<Record<Field, File | null>>>,
): void {
  for (const [field, file] of Object.entries(files) as [Field, File | null][]) {
    const name = record[field]
    if (!file || typeof name !== 'string') continue
    const run = () => {
      const body = new FormData()
      body.append('imageupload', file, name)
      return $papi.post('image_upload_base_object', body)
    }
    void runChain([{ failure: `The file ${file.name} was not saved.`, run }], name)
  }
}

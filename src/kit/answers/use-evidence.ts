import { computed, reactive, ref, shallowReactive, shallowRef } from 'vue'
import { global_push_toast } from '../messages/toast'
import { logFailure } from '../requests/log'
import { shrinkPhoto, readAttachment, refusal, type Attachment } from '../values/files'

/** A file kept as evidence, with its content as a data URL. */
export interface EvidenceFile extends Attachment {
  data: object
}

/** In megabytes. Loading a record loads all its evidence, so the files have to be small. */
const LARGEST = 10

/** A record that can hold evidence. */
export interface Evidenced {
  file_details?: unknown
}

const filesOf = ({ file_details }: Evidenced) =>
  Array.isArray(file_details) ? (file_details as EvidenceFile[]) : []

/** The state of an `EvidenceDialog` and what it does. */
export type Evidence = Omit<ReturnType<typeof useEvidence>, 'openuploaddialog'>

/**
 * Adds evidence to the record whose dialog was open when the file was chosen, however long reading it takes.
 * Always assigns a new list, because a request may still be sending the old one.
 */
export function useEvidence<Item>(nameOf: (item: Item) => string) {
  const uploadDialog_flag = ref(false)
  const uploadDialog_text = ref('')
  const record = shallowRef<Evidenced>({})
  const readings = shallowReactive(new Set<Promise<void>>())

  function openuploaddialog(item: Item & Evidenced) {
    record.value = reactive(item)
    uploadDialog_text.value = `Upload - ${nameOf(item)}`
    uploadDialog_flag.value = true
  }

  async function read(file: File, into: Evidenced) {
    try {
      const light = await shrinkPhoto(file)
      const reason = refusal(light, undefined, LARGEST)
      if (reason) return void global_push_toast('error', reason)
      const entry: EvidenceFile = { ...(await readAttachment(light)), data: {} }
      into.file_details = [...filesOf(into), entry]
    } catch (error) {
      logFailure(file.name, error)
      global_push_toast('error', `${file.name} could not be read`)
    }
  }

  function onFilePickedForJson(files: readonly File[]) {
    for (const file of files) {
      const reading = read(file, record.value).finally(() => readings.delete(reading))
      readings.add(reading)
    }
  }

  return reactive({
    uploadDialog_flag,
    uploadDialog_text,
    file_details_upload: computed(() => filesOf(record.value)),
    keepFiles: (files: Attachment[] | null) => void (record.value.file_details = files),
    isReading: computed(() => readings.size > 0),
    /** Waits for files that are still being read. Call it before saving the record. */
    allRead: async () => void (await Promise.all(readings)),
    openuploaddialog,
    onFilePickedForJson,
    close_upload: () => void (uploadDialog_flag.value = false),
  })
}

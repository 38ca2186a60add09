import { computed, reactive, ref, shallowReactive, shallowRef } from 'vue'
import { global_push_toast } from '../messages/toast'
import { logFailure } from '../requests/log'
import { shrinkPhoto, readAttachment, refusal, type Attachment } from '../values/files'

/** A file kept as evidence, whole, as a data address. */
export interface EvidenceFile extends Attachment {
  data: object
}

/** In megabytes: whoever reads the record loads all of its evidence. */
const LARGEST = 10

/** A record that keeps evidence. */
export interface Evidenced {
  file_details?: unknown
}

const filesOf = ({ file_details }: Evidenced) =>
  Array.isArray(file_details) ? (file_details as EvidenceFile[]) : []

/** The state of an `EvidenceDialog`, and what it does. */
export type Evidence = Omit<ReturnType<typeof useEvidence>, 'openuploaddialog'>

/**
 * Evidence goes straight into the record whose dialog was open when it was chosen, however long it takes to read. The
 * record always gets a new list: the old one may be on its way to the back end.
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
    /** Whoever stores the record waits for the files that are still being read. */
    allRead: async () => void (await Promise.all(readings)),
    openuploaddialog,
    onFilePickedForJson,
    close_upload: () => void (uploadDialog_flag.value = false),
  })
}

import { toRaw } from 'vue'

/** The comment and the files that people add to their work before they close it. */
export interface Noted {
  remarks: string | null
  file_details: unknown
}

const stored = new WeakMap<Noted, Noted>()

/** Remembers the current comment and files of an item as saved. */
export const notesStored = (item: Noted) =>
  stored.set(toRaw(item), { remarks: item.remarks, file_details: toRaw(item.file_details) })

/** Remembers the comment of an item as saved. Its files are only saved when the work is closed. */
export function commentStored(item: Noted, remarks: string | null) {
  const { file_details } = stored.get(toRaw(item)) ?? item
  stored.set(toRaw(item), { remarks, file_details })
}

export function hasNotes(item: Noted): boolean {
  const { remarks, file_details } = stored.get(toRaw(item)) ?? item
  return (item.remarks || '') !== (remarks || '') || toRaw(item.file_details) !== toRaw(file_details)
}

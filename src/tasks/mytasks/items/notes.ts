import { toRaw } from 'vue'

/** The comment and the files that people add to their work before they close it. */
export interface Noted {
  remarks: string | null
  file_details: unknown
}

const stored = new WeakMap<Noted, Noted>()

/** What stands in the item now is stored. */
export const notesStored = (item: Noted) =>
  stored.set(toRaw(item), { remarks: item.remarks, file_details: toRaw(item.file_details) })

/** The comment has been stored by itself; files go with the closing. */
export function commentStored(item: Noted, remarks: string | null) {
  const { file_details } = stored.get(toRaw(item)) ?? item
  stored.set(toRaw(item), { remarks, file_details })
}

export function hasNotes(item: Noted): boolean {
  const { remarks, file_details } = stored.get(toRaw(item)) ?? item
  return (item.remarks || '') !== (remarks || '') || toRaw(item.file_details) !== toRaw(file_details)
}

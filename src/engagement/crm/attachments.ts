import type { Attachment } from '@/kit/values/files'

/** Returns attached files in the format of accounts and leads: each also has an empty `data` object. */
export const attachmentBody = (files: Attachment[] | null) =>
  files && files.map((file) => ({ data: {}, ...file }))

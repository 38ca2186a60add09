import type { Attachment } from '@/kit/values/files'

/** Attached files as accounts and leads keep them: each with an object for the file itself, which stays empty. */
export const attachmentBody = (files: Attachment[] | null) =>
  files && files.map((file) => ({ data: {}, ...file }))

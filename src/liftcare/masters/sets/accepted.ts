import { RejectedError } from '@/kit/requests/save-failure'

/** Throws if a successful response contains a rejection, shown by a `status` other than 1. */
export async function accepted(write: Promise<{ data: { status?: unknown; message?: string } }>) {
  const { data } = await write
  if (Number(data.status) !== 1) throw new RejectedError(data.message)
}

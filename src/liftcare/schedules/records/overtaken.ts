import { $api } from '@/frame/http'
import type { Step } from '@/kit/requests/chain'
import { path } from '@/kit/requests/path'
import { FinalError } from '@/kit/requests/save-failure'
import type { RecordFamily } from './record-family'

/** A colleague has saved the record since it was read. */
export class OvertakenError extends FinalError {}

interface Versioned {
  id: number
  version: number | null
  status: string
}

/**
 * Goes before the first write of a page that makes the next version of a record: what two people write under the same
 * number would be mixed.
 */
export function unlessOvertaken({ head }: RecordFamily, read: Versioned): Step {
  let isChecked = false
  return {
    failure: 'Nothing is saved.',
    async run() {
      if (isChecked) return
      const answer = await $api.get<{ data: Versioned }>(path`${head}/${read.id}`)
      const { version, status } = answer.data.data
      if (Number(version) > Number(read.version) || status !== read.status)
        throw new OvertakenError('Somebody else has changed this meanwhile, so nothing is saved.')
      isChecked = true
    },
  }
}

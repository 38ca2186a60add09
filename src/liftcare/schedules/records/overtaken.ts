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

/** Goes before the first write of a page: what two people write would be mixed. */
export function unlessChanged(hasChanged: () => Promise<boolean>): Step {
  let isChecked = false
  return {
    failure: 'Nothing is saved.',
    async run() {
      if (isChecked) return
      if (await hasChanged())
        throw new OvertakenError('Somebody else has changed this meanwhile, so nothing is saved.')
      isChecked = true
    },
  }
}

/** The same for a page that makes the next version of a record. */
export const unlessOvertaken = ({ head }: RecordFamily, read: Versioned): Step =>
  unlessChanged(async () => {
    const answer = await $api.get<{ data: Versioned }>(path`${head}/${read.id}`)
    const { version, status } = answer.data.data
    return Number(version) > Number(read.version) || status !== read.status
  })

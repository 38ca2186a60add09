import { global_push_toast } from '@/kit/messages/toast'
import type { repeatable } from '@/kit/requests/chain'
import type { Outcome } from './profile'

/** Runs the steps of a save and shows the message `said` if all of them succeed. */
export async function written(chain: ReturnType<typeof repeatable>, said = ''): Promise<Outcome> {
  const stop = await chain.run()
  if (stop) return stop
  if (said) global_push_toast('success', said)
  return 'done'
}

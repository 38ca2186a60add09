import type { AxiosInstance } from 'axios'

interface Copy {
  /** Each builds on the one before, and can be taken again when it has failed. */
  steps: (() => unknown)[]
  /** Takes back what has been stored. */
  takeBack: () => Promise<unknown>
}

/**
 * Makes a copy step by step through a client of its own. When a step fails, the next `run` goes on from there. A copy that
 * is given up sends nothing more, and is taken back once the requests under way have been answered: one of them may
 * begin it.
 */
export function copySteps(client: AxiosInstance, { steps, takeBack }: Copy) {
  let isStopped = false
  client.interceptors.request.use((config) => {
    if (isStopped) throw new Error('The copy has been given up')
    return config
  })

  let taken = 0
  let running = Promise.resolve()
  async function goOn() {
    for (; taken < steps.length; taken++) await steps[taken]!()
  }

  return {
    run: () => (running = goOn()),
    async takeBack() {
      isStopped = true
      await running.catch(() => {})
      isStopped = false
      await takeBack()
    },
  }
}

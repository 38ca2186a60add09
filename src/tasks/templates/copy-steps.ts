import type { AxiosInstance } from 'axios'

interface Copy {
  /** Each step builds on the previous ones, and can be repeated after a failure. */
  steps: (() => unknown)[]
  /** Removes what has been saved. */
  takeBack: () => Promise<unknown>
}

/**
 * Makes a copy step by step, with a separate HTTP client. After a failure, the next `run` resumes. Once the
 * copy is given up, it sends nothing more. It is removed after the current requests have ended, because one
 * of them may create it.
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

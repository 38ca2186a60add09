import { defineAsyncComponent, ref, type AsyncComponentLoader, type Component } from 'vue'
import { dropToast, global_push_toast, type Toast } from '../messages/toast'
import { logFailure } from './log'

/** So long it waits between two tries, in milliseconds. */
const PAUSE = 3000

/** How many parts of the page are on their way. */
export const partsLoading = ref(0)

/** A part of a page that is loaded once it is needed. Where there is no connection just then, it opens when there is one. */
export const lazyComponent = <Part extends Component>(load: AsyncComponentLoader<Part>): Part =>
  defineAsyncComponent(() => loaded(load))

async function loaded<Part>(load: () => Promise<Part>): Promise<Part> {
  let message: Toast | undefined
  partsLoading.value++
  for (;;)
    try {
      const part = await load()
      dropToast(message)
      partsLoading.value--
      return part
    } catch (error) {
      if (!message) logFailure('Part of a page', error)
      // After an update of the client only a new page knows where its parts are.
      message ??= global_push_toast(
        'error',
        'This part of the page could not be loaded. It opens once the connection is back. If it does not, reload the page.',
      )
      await new Promise((resolve) => setTimeout(resolve, PAUSE))
    }
}

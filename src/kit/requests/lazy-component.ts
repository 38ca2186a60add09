import { defineAsyncComponent, ref, type AsyncComponentLoader, type Component } from 'vue'
import { dropToast, global_push_toast, type Toast } from '../messages/toast'
import { logFailure } from './log'

/** The time between two attempts, in milliseconds. */
const PAUSE = 3000

/** The number of components that are being loaded. */
export const partsLoading = ref(0)

/** Returns a component that loads when it is first needed. Without a connection, it keeps trying. */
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
      // After an update of the client, only a reloaded page knows the new addresses of its parts.
      message ??= global_push_toast(
        'error',
        'This part of the page could not be loaded. It opens once the connection is back. If it does not, reload the page.',
      )
      await new Promise((resolve) => setTimeout(resolve, PAUSE))
    }
}

// Must be imported first, because it sets the order of the CSS layers.
import { createLook } from '@/kit/look/look'
import { createApp } from 'vue'
import { sharedDialogs } from '@/frame/dialogs/shared-dialogs'
import { createClientRouter } from '@/frame/routing/router'
import { stars } from '@/kit/fields/required'
import App from './App.vue'

/** Creates the whole client, ready to be mounted. */
export function createClient() {
  const router = createClientRouter(async () => (await import('./routes')).screens)
  const app = createApp(App).use(router).use(createLook()).use(sharedDialogs).use(stars)
  return { app, router }
}

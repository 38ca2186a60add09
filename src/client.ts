import { createApp } from 'vue'
import { createWebHistory, type RouterHistory } from 'vue-router'
import { createLook } from '@/kit/look'
import AlertPopup from '@/frame/dialogs/AlertPopup.vue'
import DeleteConfirmation from '@/frame/dialogs/DeleteConfirmation.vue'
import OverlayLoader from '@/frame/dialogs/OverlayLoader.vue'
import { createClientRouter } from '@/frame/router'
import App from './App.vue'

declare module 'vue' {
  interface GlobalComponents {
    AlertPopup: typeof AlertPopup
    DeleteConfirmation: typeof DeleteConfirmation
    OverlayLoader: typeof OverlayLoader
  }
}

/** The whole client, ready to be mounted. */
export function createClient(history: RouterHistory = createWebHistory()) {
  const router = createClientRouter(history, async () => (await import('./routes')).screens)
  const app = createApp(App)
    .use(router)
    .use(createLook())
    .component('AlertPopup', AlertPopup)
    .component('DeleteConfirmation', DeleteConfirmation)
    .component('OverlayLoader', OverlayLoader)
  return { app, router }
}

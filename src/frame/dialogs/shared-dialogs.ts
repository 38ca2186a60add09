/*
 * Makes three dialog components available by name throughout an app, both to the type checker and
 * at runtime.
 */
import type { App } from 'vue'
import AlertPopup from './AlertPopup.vue'
import DeleteConfirmation from './DeleteConfirmation.vue'
import OverlayLoader from './OverlayLoader.vue'

/**
 * Affects types only; a component named here must also be registered below.
 */
declare module 'vue' {
  interface GlobalComponents {
    AlertPopup: typeof AlertPopup
    DeleteConfirmation: typeof DeleteConfirmation
    OverlayLoader: typeof OverlayLoader
  }
}

/** Registers the dialogs that every screen can use without importing them. */
export const sharedDialogs = (app: App) =>
  app
    .component('AlertPopup', AlertPopup)
    .component('DeleteConfirmation', DeleteConfirmation)
    .component('OverlayLoader', OverlayLoader)

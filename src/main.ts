// Imported first, to stop the start before anything else uses the storage.
import './site-data'
import { mountToasts } from '@/kit/messages/mount-toasts'
import { startListeners } from '@/kit/hands/listeners'
import { createClient } from './client'

function start() {
  startListeners()
  mountToasts()
  createClient().app.mount('#app')
}

if ('toSorted' in Array.prototype) start()
else void import('./older-browsers').then(start)

// If this fails, the first page loads the same code and reports the error.
addEventListener('input', () => void import('./ahead').catch(() => {}), { once: true })

import { mountToasts } from '@/kit/messages/mount-toasts'
import { typeOverChosen } from '@/kit/fields/type-over'
import { createClient } from './client'

typeOverChosen()
mountToasts()
createClient().app.mount('#app')

// If this fails, the first page loads the same code and reports the error.
addEventListener('input', () => void import('./ahead').catch(() => {}), { once: true })

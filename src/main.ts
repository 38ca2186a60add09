import { mountToasts } from '@/kit/messages/mount-toasts'
import { typeOverChosen } from '@/kit/fields/type-over'
import { createClient } from './client'

typeOverChosen()
mountToasts()
createClient().app.mount('#app')

// Where this fails, the first page loads it and says so.
addEventListener('input', () => void import('./ahead').catch(() => {}), { once: true })

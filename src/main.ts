import { mountToasts } from '@/kit/toast'
import { createClient } from './client'

mountToasts()
createClient().app.mount('#app')

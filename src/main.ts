import { mountToasts } from '@/kit/messages/toast'
import { typeOverChosen } from '@/kit/fields/type-over'
import { createClient } from './client'

typeOverChosen()
mountToasts()
createClient().app.mount('#app')

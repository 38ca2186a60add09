import { mountToasts } from '@/kit/toast'
import { typeOverChosen } from '@/kit/type-over'
import { createClient } from './client'

typeOverChosen()
mountToasts()
createClient().app.mount('#app')

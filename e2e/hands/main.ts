// Must be imported first, because it sets the order of the CSS layers.
import { createLook } from '@/kit/look/look'
import 'vuetify/styles/utilities'
import { createApp } from 'vue'
import { sharedDialogs } from '@/frame/dialogs/shared-dialogs'
import { stars } from '@/kit/fields/required'
import { startListeners } from '@/kit/hands/listeners'
import HandsPage from './HandsPage.vue'

startListeners()
createApp(HandsPage).use(createLook()).use(sharedDialogs).use(stars).mount('#app')

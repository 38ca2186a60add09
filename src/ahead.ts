/** What every page needs once somebody has signed in. It comes while the password is typed. */
import './routes'
import '@/frame/layout/Layout.vue'
import '@/kit/lists/RecordTable.vue'

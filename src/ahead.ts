// The code that every page needs after signing in. `main.ts` loads it as soon as the user starts typing.
import './routes'
import '@/frame/layout/Layout.vue'
import '@/kit/lists/RecordTable.vue'

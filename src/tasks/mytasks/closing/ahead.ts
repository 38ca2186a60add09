// The code for closing work. "My tasks" loads it in advance, because the connection may be gone by then.
import './follow-up'
import '@/analytics/report-sync'
import '@/kit/answers/AnswerPage.vue'
import '@/kit/values/pictures'

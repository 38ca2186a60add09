import { defineAsyncComponent } from 'vue'

/** The calendar and the clock are loaded when the first of them opens: many pages have a date, and many people type it. */
export const DatePicker = defineAsyncComponent(
  async () => (await import('vuetify/components/VDatePicker')).VDatePicker,
)
export const TimePicker = defineAsyncComponent(
  async () => (await import('vuetify/components/VTimePicker')).VTimePicker,
)

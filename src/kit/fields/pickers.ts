import { lazyComponent } from '../requests/lazy-component'

/** The calendar and the clock are loaded when the first of them opens: many pages have a date, and many people type it. */
export const DatePicker = lazyComponent(
  async () => (await import('vuetify/components/VDatePicker')).VDatePicker,
)
export const TimePicker = lazyComponent(
  async () => (await import('vuetify/components/VTimePicker')).VTimePicker,
)

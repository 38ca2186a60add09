import { lazyComponent } from '../requests/lazy-component'

/**
 * The calendar and the clock load when they are first opened: many pages have a date field, but many users
 * type the date.
 */
export const DatePicker = lazyComponent(
  async () => (await import('vuetify/components/VDatePicker')).VDatePicker,
)
export const TimePicker = lazyComponent(
  async () => (await import('vuetify/components/VTimePicker')).VTimePicker,
)

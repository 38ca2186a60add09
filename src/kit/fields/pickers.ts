import { laterPart } from '../requests/later-part'

/** The calendar and the clock are loaded when the first of them opens: many pages have a date, and many people type it. */
export const DatePicker = laterPart(async () => (await import('vuetify/components/VDatePicker')).VDatePicker)
export const TimePicker = laterPart(async () => (await import('vuetify/components/VTimePicker')).VTimePicker)

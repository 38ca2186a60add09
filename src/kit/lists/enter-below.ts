import { FIELD } from '../forms/first-field'

const TYPED = `${FIELD}:not([type="checkbox"], [type="radio"])`

/**
 * Makes Enter move to the field below, or to the next field if rows are shown as cards. Never submits the form
 * around the list, because more rows may follow.
 */
export function enterBelow(event: KeyboardEvent) {
  const field = event.target as HTMLInputElement
  const cell = field.closest('td')
  // Pick lists and calendars handle the key themselves. Opened rows may contain forms.
  if (event.defaultPrevented || !cell || cell.closest('.more') || !field.matches('input')) return
  event.preventDefault()
  if (!field.matches(TYPED)) return
  const isCard = getComputedStyle(cell.parentElement!).display === 'flex'
  const fields = [...(event.currentTarget as HTMLElement).querySelectorAll<HTMLInputElement>(TYPED)].filter(
    (other) => !other.closest('.more'),
  )
  const isBelow = (other: HTMLInputElement) => {
    const place = other.closest('td')!
    return place.cellIndex === cell.cellIndex && place.parentElement !== cell.parentElement
  }
  const next = fields.slice(fields.indexOf(field) + 1).find((other) => isCard || isBelow(other))
  next?.focus()
  next?.select()
}

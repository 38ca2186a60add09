import { FIELD } from '../forms/first-field'

/** Matches fields to type or choose in. Lines with only checkboxes or radio buttons keep their tab stops. */
const ENTRY = `${FIELD}:not([type="checkbox"], [type="radio"])`
/** Matches the headings of a grid that sort its lines. */
const HEADING = '.entry-grid thead .sort'
/** Matches a handle that moves a row, but not while it holds the row: it then handles Escape itself. */
const HANDLE = '.handle[aria-pressed="false"]'
const BUTTON = `.row-action, .v-btn--icon, [data-lines], ${HEADING}, ${HANDLE}`

/** Matches lines of fields, whose buttons add, remove or change a whole line. Table rows need no mark. */
const LINE = 'tbody > tr:not(.more), [data-buttons="line"]'
/** Matches the element around a field and its own buttons, such as "+" or "Copy to all below". */
const CELL = 'tbody > tr:not(.more) > td, [data-buttons="field"]'

const hasEntry = (element: Element) => element.querySelector(ENTRY) !== null

/** Returns the cell or the line whose fields a small button belongs to, or null for all other buttons. */
function ownerOf(button: Element): Element | null {
  const nearest = button.closest(`${CELL}, ${LINE}`)
  if (!nearest || hasEntry(nearest)) return nearest
  const line = nearest.closest(LINE)
  return line && hasEntry(line) ? line : null
}

/** Whether no more lines follow, neither in the same list nor in one around it. */
function isLast(line: Element): boolean {
  const list = line.closest('table') ?? line.parentElement!
  const last = [...list.querySelectorAll(ENTRY)].at(-1)
  const around = list.parentElement?.closest(LINE)
  return line.contains(last ?? null) && (!around || isLast(around))
}

const gridOf = (element: Element) => element.closest('.entry-grid')

function isStop(button: Element): boolean {
  if (button.matches(HEADING)) return !hasEntry(gridOf(button)!)
  const owner = ownerOf(button)
  // In the last line, Tab stops at the buttons that add or remove a line.
  return !owner || (owner.matches(LINE) && button.matches('[data-lines]') && isLast(owner))
}

/** Whether a button can be pressed. Icons inside a field, such as its calendar, have keys of their own. */
const isOffered = (button: HTMLElement) =>
  button.offsetParent !== null && !button.matches(':disabled, .v-field *')

/** Returns the rows without fields below a field's row in a grid. Tab skips them if more fields follow. */
function rowsBetween(field: Element): Element[] {
  const rows = [...(gridOf(field)?.querySelectorAll('tbody > tr') ?? [])]
  const below = rows.slice(rows.indexOf(field.closest('tr')!) + 1)
  const next = below.findIndex(hasEntry)
  return next < 0 ? below : below.slice(0, next)
}

const buttonsIn = (owner: Element | null) => [...(owner?.querySelectorAll<HTMLElement>(BUTTON) ?? [])]

/**
 * Returns the small buttons of a field, then those of its line, then those in rows that Tab skips, and the headings
 * of its grid.
 */
function buttonsOf(field: Element): HTMLElement[] {
  const owners = [field.closest(CELL), field.closest(LINE)]
  const own = owners.flatMap((owner) => buttonsIn(owner).filter((button) => ownerOf(button) === owner))
  const headings = gridOf(field)?.querySelectorAll<HTMLElement>(HEADING) ?? []
  return [...own, ...rowsBetween(field).flatMap(buttonsIn), ...headings].filter(isOffered)
}

/** If the user has typed in a pick list, chooses the entry that Tab would choose. */
function chooseTypedEntry(field: HTMLElement) {
  // Without `bubbles`, so that a grid around the field does not move to its next cell.
  if (field.matches('[role="combobox"]'))
    field.closest('.v-input')?.dispatchEvent(new KeyboardEvent('keydown', { key: 'Tab' }))
}

/**
 * Makes Tab and Shift+Tab go from field to field, past the small buttons beside them. Text typed on a button
 * would be lost, and Enter would press it. F2 goes from a field through its buttons and back.
 */
export function skipSmallButtons() {
  /** The buttons that were taken out of the tab order, with their own `tabindex`. */
  let skipped: [button: Element, index: string | null][] = []

  function putBack() {
    for (const [button, index] of skipped) {
      if (index === null) button.removeAttribute('tabindex')
      else button.setAttribute('tabindex', index)
    }
    skipped = []
  }

  function takeOut() {
    for (const button of document.querySelectorAll<HTMLElement>(BUTTON)) {
      if (button.tabIndex < 0 || isStop(button)) continue
      skipped.push([button, button.getAttribute('tabindex')])
      button.tabIndex = -1
    }
  }

  /** The field from which F2 has led to a button. */
  let origin: HTMLElement | null = null

  /** Returns where F2 or Escape leads from a field or one of its buttons. */
  function nextOf(key: string, from: HTMLElement): HTMLElement | null {
    if (from.matches(ENTRY)) {
      origin = from
      return key === 'F2' ? (buttonsOf(from)[0] ?? null) : null
    }
    const buttons = origin?.isConnected ? buttonsOf(origin) : []
    const place = buttons.indexOf(from)
    if (place < 0) return null
    return (key === 'F2' && buttons[place + 1]) || origin
  }

  let isTab = false
  window.addEventListener(
    'keydown',
    (event) => {
      if (event.key === 'F2') chooseTypedEntry(event.target as HTMLElement)
      putBack()
      isTab = event.key === 'Tab'
      if (isTab) {
        // From a button to which F2 has led, Tab continues after its field.
        if (origin && buttonsOf(origin).includes(event.target as HTMLElement)) origin.focus()
        origin = null
        takeOut()
      }
      if (event.key !== 'F2' && event.key !== 'Escape') return
      const next = nextOf(event.key, event.target as HTMLElement)
      if (!next) return
      // Otherwise, Escape would also close the dialog.
      event.preventDefault()
      event.stopImmediatePropagation()
      next.focus()
    },
    true,
  )

  window.addEventListener('pointerdown', () => (isTab = false), true)

  let hinted: Element[] = []
  document.addEventListener('focusin', ({ target }) => {
    for (const element of hinted) {
      element.removeAttribute('aria-keyshortcuts')
      element.removeAttribute('data-shortcut')
    }
    const field = target as Element
    const buttons = isTab && field.matches(ENTRY) ? buttonsOf(field) : []
    const button = buttons.find((one) => !one.matches(HEADING))
    hinted = button ? [field, button] : []
    if (!button) return
    field.setAttribute('aria-keyshortcuts', 'F2')
    button.setAttribute('data-shortcut', 'F2')
  })
}

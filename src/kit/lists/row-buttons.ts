import { mdiDeleteOutline, mdiEyeOutline, mdiPencilOutline, mdiRestore } from '@mdi/js'
import type { StyleValue } from 'vue'
import type { RouteLocationRaw } from 'vue-router'

/** A button in the rows of a list. */
export interface RowButton<Row> {
  /** The tooltip. Screen readers add the name of the record. */
  name: string
  /** Returns the tooltip, if it depends on the record. */
  title?(row: Row): string
  icon: string
  color?: 'primary' | 'error' | 'success' | 'warning'
  /** Returns a style that depends on the record, such as the colour of its state. */
  style?(row: Row): StyleValue
  /** Whether it adds or removes a row. After the last row with fields, Tab then stops at it. */
  lines?: 'add' | 'remove'
  /** Whether the user has the right to use it. */
  right?: boolean
  /** Whether a row has the button. */
  when?(row: Row): unknown
  /** Whether the button is disabled. */
  locked?(row: Row): boolean
  /** Returns the page to which it links. */
  to?(row: Row): RouteLocationRaw
  /** Called when the button is pressed. */
  press?(row: Row): unknown
}

/** Common buttons, to be completed with what they do: `{ ...EDIT, to: … }`. */
export const EDIT = { name: 'Edit', icon: mdiPencilOutline, color: 'primary' } as const
export const VIEW = { name: 'View', icon: mdiEyeOutline } as const
export const INACTIVATE = { name: 'Inactivate', icon: mdiDeleteOutline, color: 'error' } as const
export const ACTIVATE = { name: 'Activate', icon: mdiRestore, color: 'primary' } as const

/** Whether the user has the right to use at least one of the buttons. */
export const anyRight = <Row>(buttons: readonly RowButton<Row>[] = []) =>
  buttons.some(({ right }) => right !== false)

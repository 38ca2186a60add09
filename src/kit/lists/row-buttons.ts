import { mdiDeleteOutline, mdiEyeOutline, mdiPencilOutline, mdiRestore } from '@mdi/js'
import type { StyleValue } from 'vue'
import type { RouteLocationRaw } from 'vue-router'

/** A button in the rows of a list: who sees it, in which rows, and what it does there. */
export interface RowButton<Row> {
  /** Its tooltip; it is read out together with the record of the row. */
  name: string
  /** In place of the name, where it depends on the record. */
  title?(row: Row): string
  icon: string
  color?: 'primary' | 'error' | 'success' | 'warning'
  /** A look that depends on the record, such as the colour of its state. */
  style?(row: Row): StyleValue
  /** The user has the right to it. */
  right?: boolean
  /** The rows that offer it. */
  when?(row: Row): unknown
  /** It is there, but cannot be pressed. */
  locked?(row: Row): boolean
  /** The page to which it leads. */
  to?(row: Row): RouteLocationRaw
  /** Or what it does. */
  press?(row: Row): unknown
}

/** Looks that return in most lists, to be completed with what the button does: `{ ...EDIT, to: … }`. */
export const EDIT = { name: 'Edit', icon: mdiPencilOutline, color: 'primary' } as const
export const VIEW = { name: 'View', icon: mdiEyeOutline } as const
export const INACTIVATE = { name: 'Inactivate', icon: mdiDeleteOutline, color: 'error' } as const
export const ACTIVATE = { name: 'Activate', icon: mdiRestore, color: 'primary' } as const

/** Whether the user has a right to any of them. */
export const anyRight = <Row>(buttons: readonly RowButton<Row>[] = []) =>
  buttons.some(({ right }) => right !== false)

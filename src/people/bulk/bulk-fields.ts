/*
 * Describes the fields of the bulk edit as data: where a value is kept in a line, which list
 * offers its options and what makes it invalid. A new field needs a property in `BulkLine`, and a
 * new list also needs a source in `useBulkLists`.
 */
import { required } from '@/kit/fields/required'
import type { BulkLine } from './bulk-lines'

export type ListName =
  'branch' | 'department' | 'designation' | 'channel' | 'category' | 'subdepartment' | 'subchannel'

/**
 * `name` is the choice in the menu of fields and `label` the caption of the input, so "Division"
 * there becomes "Channel/Division" here.
 */
export interface BulkField {
  name: string
  value: keyof BulkLine
  label: string
  copy: string
  /**
   * Left out for a field without options, such as the date.
   */
  list?: ListName
  /**
   * Set where the line holds an array of ids instead of a single one.
   */
  several?: boolean
  /**
   * A rule returns true for a valid value and otherwise the message to show.
   */
  rules?: ((id: unknown) => true | string)[]
}

/** Fields that can be changed in bulk. `copy` names the button that copies a value into all lines below. */
export const bulkFields: readonly BulkField[] = [
  { name: 'Branch', value: 'branch', label: 'Branch *', copy: 'Copy', list: 'branch' },
  {
    name: 'Department',
    value: 'department',
    label: 'Department *',
    copy: 'Copy department',
    list: 'department',
    rules: [required('Department is required')],
  },
  {
    name: 'Sub Department',
    value: 'subdepartment',
    label: 'Sub Department',
    copy: 'Copy subdepartment',
    list: 'subdepartment',
  },
  {
    name: 'Designation',
    value: 'designation',
    label: 'Designation *',
    copy: 'Copy designation',
    list: 'designation',
    rules: [required('Designation is required')],
  },
  {
    name: 'Division',
    value: 'channel',
    label: 'Channel/Division',
    copy: 'Copy channel',
    list: 'channel',
    several: true,
  },
  {
    name: 'Sub Division',
    value: 'sub_channels',
    label: 'Sub Channel/Sub Division',
    copy: 'Copy sub_channel',
    list: 'subchannel',
    several: true,
  },
  { name: 'Category', value: 'category', label: 'Category', copy: 'Copy category', list: 'category' },
  { name: 'Effective From', value: 'effectivefrom', label: 'Effective From', copy: 'Copy effectivefrom' },
]

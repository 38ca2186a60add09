import { column, date, form, pick, text, type StoredRecord } from '@/frame/masters/definition'
import { $api } from '@/frame/requests/http'
import { activeInstead, NotListedError } from '@/kit/lists/not-listed'
import { rowsOrNone } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { ifListed } from '@/kit/requests/rejections'
import { numberFault, readNumber } from '@/kit/values/numbers'
import { VIEW, type RowButton } from '@/kit/lists/row-buttons'
import { hasLetters, inventoryMaster, REQUIRED } from '../masters/inventory-master'
import { taxRateScreens } from './screens'

// Taxes with their rates for sales and purchases, and how they are filed.

const words = (...texts: string[]) => texts.map((name) => ({ id: name, name }))
const YES_OR_NO = [
  { id: 1, name: 'Yes' },
  { id: 0, name: 'No' },
]

/** Returns a saved flag as 1 or 0. Missing flags count as "No". */
const flagOf = (stored: unknown) => Number(stored === true || Number(stored) === 1)
const flag = <Key extends string>(key: Key, label: string) => ({
  ...pick(key, label, { from: YES_OR_NO }),
  blank: 0,
})
const FLAGS = ['sales_flag', 'purchase_flag', 'report_avbl'] as const

const rate = (value: string | null) => numberFault(value, { decimals: 3 }) || true
/** A rate only applies if its flag is set. */
const sets = (flag: string) => (typed: string | null) => ({ [flag]: typed?.trim() ? 1 : 0 })

const name = text('tax_name', 'Tax Name', { hint: '* required', required: REQUIRED, rule: hasLetters })
const agency = pick('tax_agency_id', 'Tax Agency', {
  from: () => 'tax_agency?active=true',
  required: REQUIRED,
  // Not required if the tenant has no agencies, because they are managed elsewhere.
  unlessNone: true,
})
/** Can only be chosen for a new tax. */
const type = pick('tax_rate_type', 'Type', {
  from: words('Direct', 'Indirect'),
  required: REQUIRED,
  wide: true,
})
const fields = [
  text('description', 'Description', { wide: true }),
  date('valid_from', 'Valid From'),
  date('effective_from', 'Effective From'),
  pick('filling_recovery', 'Filing Frequency', {
    from: words('Monthly', 'Quarterly', 'Half yearly', 'Annual'),
  }),
  date('filling_date', 'Filing Date'),
  flag('sales_flag', 'On Sales'),
  text('sales_rate', 'Sales Rate (%)', { rule: rate, fills: sets('sales_flag') }),
  flag('purchase_flag', 'On Purchases'),
  text('purchase_rate', 'Purchase Rate (%)', { rule: rate, fills: sets('purchase_flag') }),
  pick('reporting_method', 'Reporting Method', { from: words('Accural', 'Cash') }),
  flag('report_avbl', 'Reported'),
  text('gst_state', 'GST State'),
]

type Values = Record<string, unknown>

/**
 * Returns the values to save. Flags that were not changed are sent as they were loaded, as number or boolean.
 */
const entered = (values: Values, loaded: Values = {}) => ({
  ...values,
  sales_rate: readNumber(values.sales_rate),
  purchase_rate: readNumber(values.purchase_rate),
  ...Object.fromEntries(
    FLAGS.map((name) => [
      name,
      name in loaded && flagOf(loaded[name]) === values[name] ? loaded[name] : values[name],
    ]),
  ),
})

const buttons = { stepsBack: 'always', taken: 'Tax Rate Already Exist' } as const

/** Loads the taxes that new HSN codes can have, if the server has no list of tax rates. */
async function readOffered(): Promise<StoredRecord[]> {
  const question = { hs_code_id: '~~nodata~~' }
  const taxes = await rowsOrNone<StoredRecord>($api.post('to_get_all_tax_rate_by_hsntax', question))
  if (!taxes.length) throw new NotListedError()
  return Promise.all(
    taxes.map(async (tax) => {
      // The offered taxes lack their rates and dates.
      const answer = await ifListed($api.get<{ data: object }>(path`tax_rate/${tax.id}`))
      return { ...answer?.data.data, ...tax }
    }),
  )
}

export const taxRate = inventoryMaster({
  title: 'Tax rates',
  one: 'tax rate',
  table: 'tax_rate',
  ...taxRateScreens,
  instead: activeInstead(readOffered),
  columns: [
    column('Tax Name', 'tax_name'),
    column('Tax Agency', 'taxes_agency_name'),
    column('Type', 'tax_rate_type'),
    { ...column('Sales Rate (%)', 'sales_rate'), align: 'end' },
    { ...column('Purchase Rate (%)', 'purchase_rate'), align: 'end' },
    column('Valid From', 'valid_from'),
  ],
  export: { file: 'Tax Rate' },
  add: form({
    ...buttons,
    heading: 'Add Tax Rate',
    buttons: ['Submit', 'Cancel', 'Back'],
    fields: [name, agency, type, ...fields],
    check: ({ tax_name }) => path`tax_rate_edit/${tax_name}/${0}`,
    record: (values, { user }) => ({ ...entered(values), created_by: user }),
  }),
  edit: form({
    ...buttons,
    heading: 'Edit Tax Rate',
    buttons: ['Update', 'Cancel', 'Back'],
    fields: [name, agency, ...fields],
    values: (stored) => Object.fromEntries(FLAGS.map((name) => [name, flagOf(stored[name])])),
    check: ({ tax_name }, { id }) => path`tax_rate_edit/${tax_name}/${id}`,
    record: (values, { user, loaded }) => ({ ...entered(values, loaded), updated_by: user }),
  }),
})

export const taxRateButtons: RowButton<StoredRecord>[] = [
  { ...VIEW, to: ({ id }) => path`/tax_rate/view/${id}` },
]

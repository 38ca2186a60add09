/*
 * Defines the masters for taxes and for tax categories, which choose their percentage from the
 * active taxes. In both, `record` turns the form values into what is sent: a new record gets the
 * current entity, a changed one keeps the entity it was loaded with.
 */
import { isAmount } from '@/kit/fields/key-filters'
import { path } from '@/kit/requests/path'
import { column, form, pick, text } from '@/frame/masters/definition'
import { liftMaster } from '@/frame/masters/groups/lift-master'
import { taxScreens } from './screens'

/**
 * A function, because the add and edit forms need different hints on the percentage but share the
 * other settings.
 */
const taxFields = (percentage: { hint: string; persistentHint?: boolean }) => [
  text('name', 'Tax', { hint: '* required', required: 'Tax is required', trimmed: true }),
  text('taxper', 'Tax Percentage', {
    ...percentage,
    required: 'Tax Percentage is required',
    keys: isAmount,
    trimmed: true,
    // Accepts 18, 12.5 and .5, but not 5. or -1, so Number() in `record` gets a plain decimal.
    // There is no upper limit.
    rule: (value) => /^\d*\.?\d+$/.test(String(value)) || 'Tax Percentage must be a number',
  }),
]

const tax = liftMaster({
  title: 'Tax',
  one: 'tax',
  table: 'tax_mstr',
  ...taxScreens.tax,
  columns: [column('Tax', 'name'), { text: 'Tax Percentage', value: 'taxper', align: 'end' }],
  add: form({
    heading: 'Add Tax',
    fields: taxFields({ hint: '* required' }),
    record: ({ name, taxper }, { entity }) => ({ active: true, name, taxper: Number(taxper), entity }),
  }),
  edit: form({
    heading: 'Edit Tax',
    fields: taxFields({
      hint: '* required. Also changes quotations and contracts not yet in force. To keep them, add a new tax',
      persistentHint: true,
    }),
    // The entity comes from the loaded record, not from the current one, so an edit does not move
    // the tax to another entity.
    record: ({ name, taxper }, { loaded }) => ({
      active: true,
      name,
      taxper: Number(taxper),
      entity_id: loaded.entity_id,
    }),
  }),
})

const categoryFields = [
  text('taxcat', 'Tax Category', { hint: '* required', required: 'Tax Category is required', trimmed: true }),
  pick('taxper', 'Tax Percentage', {
    // Offers active taxes and shows their percentage without the name, so two taxes of 18 percent
    // look alike here.
    from: () => path`tax_mstr?active=${true}`,
    shows: 'taxper',
    required: 'Tax Percentage is required',
  }),
]

const taxCategory = liftMaster({
  title: 'Tax Category',
  one: 'tax category',
  table: 'tax_category_mstr',
  ...taxScreens.taxCategory,
  columns: [column('Tax Category', 'taxcat'), { text: 'Tax Percentage', value: 'taxper_name', align: 'end' }],
  add: form({
    heading: 'Add Tax Category',
    fields: categoryFields,
    // taxper is passed on as it was picked, without the Number() that the typed percentage of a
    // tax needs.
    record: ({ taxcat, taxper }, { entity }) => ({ active: true, taxcat, taxper, entity }),
  }),
  edit: form({
    heading: 'Edit Tax Category',
    fields: categoryFields,
    record: ({ taxcat, taxper }, { loaded }) => ({
      active: true,
      taxcat,
      taxper,
      entity_id: loaded.entity_id,
    }),
  }),
})

export const taxMasters = { taxCategory, tax }

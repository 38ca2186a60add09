/*
 * Builds four masters, each from its table, the field that holds the name and the address that
 * checks this name, and exports them as one object. The settings spread from `contractTypeScreens`
 * come after the title and the table but before the field and its label, so a key that occurs in
 * both places takes the later value. Functions for `check` and `record` are given only where an
 * address or a record needs more than the plain name.
 */
import { notListed } from '@/kit/lists/not-listed'
import { path } from '@/kit/requests/path'
import { column } from '@/frame/masters/definition'
import { nameMaster, unusedFields } from '@/frame/masters/groups/name-master'
import { contractTypeScreens } from './screens'

// The masters that classify maintenance contracts.

/** Prices and price increases depend on the exact names "Free" and "Free to paid". */
const renewalType = nameMaster({
  title: 'Renewal Type',
  table: 'renewal_type_mstr',
  ...contractTypeScreens.renewalType,
  field: 'renewaltype',
  label: 'Renewal Type',
  required: 'Name is required',
  check: 'validate_renewal/',
  unused: unusedFields('rid'),
})

const amcType = nameMaster({
  title: 'Amc type',
  one: 'AMC type',
  table: 'amc_type_mstr',
  ...contractTypeScreens.amcType,
  columns: [column('Amc', 'amc')],
  recordTitle: 'Amc Type',
  field: 'amc',
  label: 'Amc Type',
  required: 'amc is required',
  check: 'validate_amc_type/',
  entityField: 'entity_id',
  unused: ['ids'],
  edit: {
    buttons: ['Update', 'Cancel'],
    // Sends the id of the edited record along with the name: 'A/B' in record 7 gives
    // `validate_amc_type_id/?amc=A%2FB&id=7`.
    check: ({ amc }, { id }) => path`validate_amc_type_id/?amc=${amc}&id=${id}`,
    // `ids` and `entity_id` are copied from the loaded record, so that a new name does not change
    // them.
    record: ({ amc }, { loaded }) => ({
      active: true,
      amc: amc.trim(),
      ids: loaded.ids,
      entity_id: loaded.entity_id,
    }),
  },
})

const amcCancelCategory = nameMaster({
  title: 'Amc Cancel Category',
  one: 'AMC cancel category',
  table: 'amc_cancel_category_mstr',
  instead: () => notListed,
  ...contractTypeScreens.amcCancelCategory,
  field: 'cancatg',
  label: 'Cancel Category',
  required: 'Required field',
  check: 'validate_amc/',
  entityField: 'entity_id',
  unused: unusedFields('cids'),
  add: { buttons: ['ADD', 'Cancel'] },
})

const referenceNumberType = nameMaster({
  title: 'Reference Number Type',
  table: 'refno_type_mstr',
  instead: () => notListed,
  ...contractTypeScreens.referenceNumberType,
  field: 'refno_type',
  label: 'Reference Number Type',
  required: 'Name is required',
  // The parameter for the name is called "rfid".
  add: { check: ({ refno_type }) => path`validate_refno?rfid=${refno_type}` },
  edit: { check: ({ refno_type }) => path`validate_refno?rfid=${refno_type}` },
})

export const contractTypeMasters = { renewalType, amcType, amcCancelCategory, referenceNumberType }

/*
 * Defines the payment masters with three builders: nameMaster and quickAddNameMaster for masters
 * that name a table, and sharedTableMaster for those that give a type instead. Screen details from
 * paymentScreens are spread into each definition. Five of the masters are also turned into
 * quick-add forms at the end, from the same definitions, so a changed message, field or lookup can
 * affect both places.
 */
import { column, recordOr, text } from '@/frame/masters/definition'
import { quickAddForm } from '@/frame/masters/quick-add'
import { quickAddNameMaster, nameMaster, unusedFields } from '@/frame/masters/groups/name-master'
import { sharedTableMaster } from './shared-table-master'
import { paymentScreens } from './screens'

// The masters for payment schedules, deposits and receipts.

const termInput = {
  hint: '* required. Use "After Completion" if customers pay at the end of each period',
  persistentHint: true,
}

/** Payments are due at the end of a period if the term is called exactly "After Completion". */
const paymentTerm = nameMaster({
  title: 'Payment Term',
  table: 'payment_term_mstr',
  ...paymentScreens.paymentTerm,
  field: 'term',
  label: 'Term',
  required: 'Name is required',
  check: 'validate_payment_term/',
  unused: unusedFields('ids'),
  add: { input: termInput },
  edit: { input: termInput },
})

/**
 * A new payment type keeps the spaces typed around its name, so " Cash " is stored as it is.
 */
const paymentType = nameMaster({
  title: 'Payment Type',
  table: 'payment_type_mstr',
  ...paymentScreens.paymentType,
  recordTitle: 'payment type',
  field: 'paytype',
  label: 'Payment Type',
  required: 'Name is required',
  check: 'validate_payment/',
  unused: unusedFields('pid'),
  keepsBlanks: true,
})

const receiptMode = nameMaster({
  title: 'Receipt Mode',
  table: 'receipt_mode_mstr',
  ...paymentScreens.receiptMode,
  field: 'rmode',
  label: 'Receipt Mode',
  required: 'Receipt Mode is required',
})

/**
 * The messages differ between the forms: an empty name gives "Narrations required field" when
 * adding and "narrations is required" when editing.
 */
const receiptNarrations = quickAddNameMaster({
  title: 'Receipt Narrations',
  table: 'receipt_narrations',
  ...paymentScreens.receiptNarrations,
  field: 'narrations',
  label: 'Narrations',
  required: 'Narrations required field',
  check: 'validate_receipt_narrations',
  checkOthers: 'validate_receipt_narrations_id/',
  edit: {
    input: { required: 'narrations is required' },
    // Receives the typed values, so "Advance" gives "Advance is already exists!".
    taken: ({ narrations }) => `${narrations} is already exists!`,
  },
})

/**
 * The edit form replaces the whole field list because its label differs as well: "Payment
 * Received" instead of "Payment Received From". The key has to remain payment_received, which the
 * columns and the message below also use.
 */
const paymentReceived = quickAddNameMaster({
  title: 'Payment Received',
  table: 'payment_received',
  ...paymentScreens.paymentReceived,
  columns: [column('Payment Received', 'payment_received')],
  field: 'payment_received',
  label: 'Payment Received From',
  required: 'Payment received required field',
  check: 'validate_payment_received',
  checkOthers: 'validate_payment_received_id',
  edit: {
    fields: [
      text('payment_received', 'Payment Received', {
        hint: '* required',
        required: 'Payment Received is required',
      }),
    ],
    taken: ({ payment_received }) => `${payment_received} is already exists!`,
  },
})

const instrumentType = nameMaster({
  title: 'Instrument Type',
  table: 'instrument_type_mstr',
  ...paymentScreens.instrumentType,
  field: 'insttype',
  label: 'Instrument Type',
  required: 'insttype is required',
  check: 'validate_instrument/',
  unused: unusedFields('inid'),
  add: { report: recordOr('addItem', 'formClose') },
})

/**
 * Has a type instead of a table. The type belongs to the data and is not just a label, so it must
 * not be reworded along with the title.
 */
const bank = sharedTableMaster({
  title: 'Bank',
  ...paymentScreens.bank,
  type: 'Bank',
  list: 'get_bank_data',
  label: 'Bank name',
  required: 'Bank is Required field',
  edit: { input: { required: 'bank_name is required' } },
})

/**
 * Both forms show a taken name in a popup and have their own success message, which the bank
 * master does not set.
 */
const deduction = sharedTableMaster({
  title: 'Deduction',
  ...paymentScreens.deduction,
  type: 'Deduction',
  // Loads the rows of the given type, despite its name.
  list: 'get_highway_landing_type_mstr',
  label: 'Deduction',
  required: 'Deduction is Required field',
  add: { takenIn: 'popup', success: 'Saved Successfully' },
  edit: { input: { required: 'Deduction is required' }, takenIn: 'popup', success: 'Updated Successfully' },
})

/**
 * name-masters.test.ts takes its payment masters from this object, so one left out here is not
 * covered by the cycle of adding, editing and inactivating.
 */
export const paymentMasters = {
  paymentTerm,
  paymentType,
  receiptMode,
  receiptNarrations,
  paymentReceived,
  instrumentType,
  bank,
  deduction,
}

/**
 * These calls run while the module loads, so they must stay below the masters they read.
 */
export const ReceiptNarrationsAdd = quickAddForm(receiptNarrations)
export const PaymentReceivedAdd = quickAddForm(paymentReceived)
export const InstrumentTypeAdd = quickAddForm(instrumentType)
export const BankAdd = quickAddForm(bank)
export const DeductionAdd = quickAddForm(deduction)

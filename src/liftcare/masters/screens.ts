/*
 * Supplies masters with a screen code and their places, grouped by subject in plain constants that
 * are built when the module loads. A definition spreads one entry into itself, as taxes.ts does
 * with `...taxScreens.tax`, so `code` and `places` must keep the property names that the master
 * builders expect. The name given to placesUnder or placesBeside is independent of the table:
 * liftService passes lift_service, although its master reads service_mstr. TypeScript reports a
 * key that was renamed in one place, but not a changed string.
 */
import { placesBeside, placesUnder } from '@/frame/masters/groups/places'

/**
 * A code cannot be derived from its key: doorDriveMake goes with SCN_FMS_DOORDRIVE_TYPE and
 * carOperatorMake with places under caroprtr_make_mstr. Look up the strings here instead of
 * composing them.
 */
export const partScreens = {
  mainDriveMake: { code: 'SCN_FMS_MAINDRIVE_MAKE', places: placesUnder('maindrive_make_mstr') },
  motorMake: { code: 'SCN_FMS_MOTOR_MAKE', places: placesUnder('motor_make_mstr') },
  doorDriveMake: { code: 'SCN_FMS_DOORDRIVE_TYPE', places: placesUnder('doordrive_make_mstr') },
  encoderMake: { code: 'SCN_FMS_ENCODER_MAKE', places: placesUnder('encoder_make_mstr') },
  encoderModel: { code: 'SCN_FMS_ENCODER_MODEL', places: placesUnder('encoder_model_mstr') },
  machgearMake: { code: 'SCN_FMS_MACHGEAR_MAKE', places: placesUnder('machgear_make_mstr') },
  inverterMake: { code: 'SCN_FMS_INVERTER_MAKE', places: placesUnder('inverter_make_mstr') },
  carOperatorMake: { code: 'SCN_FMS_CAR_OPERATOR_MAKE', places: placesUnder('caroprtr_make_mstr') },
  landingDisplay: { code: 'SCN_FMS_LANDING_DISPLAY', places: placesUnder('landing_display_mstr') },
}

/**
 * callFunctionType and machineRoomPosition pass camel case names, the others names with
 * underscores. The spelling is part of the value, so making them uniform would change the places.
 */
export const liftClassScreens = {
  liftMake: { code: 'SCN_FMS_LIFT_MAKE', places: placesUnder('lift_make_mstr') },
  liftType: { code: 'SCN_FMS_LIFT_TYPE', places: placesUnder('lift_type_mstr') },
  liftCategory: { code: 'SCN_FMS_LIFT_CATEGORY', places: placesUnder('lift_category_mstr') },
  driveType: { code: 'SCN_FMS_DRIVE_TYPE', places: placesUnder('drive_type_mstr') },
  controller: { code: 'SCN_FMS_CONTROLLER', places: placesUnder('controller_mstr') },
  callFunctionType: { code: 'SCN_FMS_CALL_FUNCTION_TYPE', places: placesUnder('callFunctionType') },
  machineRoomPosition: { code: 'SCN_FMS_MACHINE_ROOM', places: placesUnder('machineRoomPosition') },
  hoistwayLandingType: {
    code: 'SCN_FMS_HIGHWAY_LANDING_TYPE',
    places: placesBeside('highway_landing_type_mstr'),
  },
}

/**
 * customerGroup writes out its `add` place and takes the rest from placesUnder. The spread has to
 * come first, because the later property wins; the other way round, placesUnder could replace the
 * custom `add`.
 */
export const customerScreens = {
  customerType: { code: 'SCN_FMS_CLIENT_TYPE', places: placesUnder('client_type_mstr') },
  customerSubtype: { code: 'SCN_FMS_CLIENT_SUBTYPE', places: placesUnder('client_subtype_mstr') },
  customerGroup: {
    code: 'SCN_FMS_CUSTOMER_GROUP',
    places: {
      ...placesUnder('customer_group_mstr'),
      add: { path: '/customer_group_mstr/add', name: 'customer_group_mstradd' },
    },
  },
  customerGrade: { code: 'SCN_FMS_CUSTOMER_GRADE', places: placesUnder('customer_grade') },
  customerDesignation: { code: 'SCN_FMS_CUSTOMER_DESIGNATION', places: placesUnder('customer_designation') },
  buildingType: { code: 'SCN_FMS_BUILDING_TYPE', places: placesUnder('building_type_mstr') },
}

/**
 * These entries differ in their strings alone; none of them overrides a place.
 */
export const contractTypeScreens = {
  renewalType: { code: 'SCN_FMS_RENEWAL_TYPE', places: placesUnder('renewal_type_mstr') },
  amcType: { code: 'SCN_FMS_AMC_TYPE', places: placesUnder('amc_type_mstr') },
  amcCancelCategory: { code: 'SCN_FMS_AMC_CANCEL_CAT', places: placesUnder('amc_cancel_category_mstr') },
  referenceNumberType: { code: 'SCN_FMS_REFNO_TYPE', places: placesUnder('refno_type_mstr') },
}

/**
 * paymentReceived, bank and deduction get their places from placesBeside, the others from
 * placesUnder. bank passes two more names, bank_mstradd and bank_mstredit, where the other two
 * rely on what placesBeside does with a single name.
 */
export const paymentScreens = {
  paymentTerm: { code: 'SCN_FMS_PAYMENT_TERM', places: placesUnder('payment_term_mstr') },
  paymentType: { code: 'SCN_FMS_PAYMENT_TYPE', places: placesUnder('payment_type_mstr') },
  receiptMode: { code: 'SCN_FMS_RECEIPT_MODE', places: placesUnder('receipt_mode_mstr') },
  receiptNarrations: { code: 'SCN_FMS_RECEIPT_NARRATIONS', places: placesUnder('receipt_narrations') },
  paymentReceived: { code: 'SCN_FMS_PAYMENT_RECEIVED', places: placesBeside('payment_received_mstr') },
  instrumentType: { code: 'SCN_FMS_INSTRUMENT_TYPE', places: placesUnder('instrument_type_mstr') },
  bank: { code: 'SCN_FMS_BANK', places: placesBeside('bank_mstr', 'bank_mstradd', 'bank_mstredit') },
  deduction: { code: 'SCN_FMS_DEDUCTION', places: placesBeside('deduction') },
}

/**
 * Both entries are spread after `title`, `one` and `table` in taxes.ts. A property of one of those
 * names added here would therefore replace the value in the master.
 */
export const taxScreens = {
  taxCategory: { code: 'SCN_FMS_TAX_CAT', places: placesUnder('tax_category_mstr') },
  tax: { code: 'SCN_FMS_TAX', places: placesUnder('tax_mstr') },
}

/**
 * liftService and serviceDescription have the same code, SCN_FMS_SERVICE, so a code does not
 * identify one entry, and whatever is decided by code applies to both. Their places differ.
 * ticketCategory replaces `add` after the spread, in the same way as customerGroup.
 */
export const ticketScreens = {
  ticketCategory: {
    code: 'SCN_FMS_TKT_CAT',
    places: {
      ...placesUnder('ticket_category_mstr'),
      add: { path: '/ticket_category_mstr/add', name: 'ticket_category_mstradd' },
    },
  },
  ticketSubCategory: { code: 'SCN_FMS_TKT_SUBCAT', places: placesUnder('ticket_subcategory_mstr') },
  pauseCategory: { code: 'SCN_FMS_PAUSE_CAT', places: placesBeside('pause_category') },
  scheduleVisit: { code: 'SCN_FMS_SCH_VISIT', places: placesUnder('schedule_visit_mstr') },
  visitSchedule: { code: 'SCN_FMS_VISTI_SCHEDULE', places: placesUnder('visit_schedule_mstr') },
  escalationTime: { code: 'SCN_FMS_ESCLATION_TIME', places: placesUnder('esclation_time_mstr') },
  escalationPercentage: { code: 'SCN_FMS_ESCLATION_PER', places: placesUnder('esclation_per') },
  liftService: { code: 'SCN_FMS_SERVICE', places: placesUnder('lift_service') },
  serviceDescription: { code: 'SCN_FMS_SERVICE', places: placesUnder('description_mstr') },
}

/**
 * Spread into the two masters of terms/term-masters.ts.
 */
export const termScreens = {
  policyType: { code: 'SCN_FMS_POLICY_TYPE', places: placesUnder('policy_type_mstr') },
  termsGroup: { code: 'SCN_FMS_TERMS', places: placesUnder('terms_group') },
}

/**
 * The names of the two spare entries end in _master, that of material in _mstr; they have to be
 * passed exactly so.
 */
export const materialScreens = {
  material: { code: 'SCN_FMS_MATERIAL', places: placesUnder('material_mstr') },
  spareGroup: { code: 'SCN_FMS_SPARE_GROUP', places: placesUnder('spare_group_master') },
  spareCategory: { code: 'SCN_FMS_SPARE_PARTS', places: placesUnder('spare_parts_master') },
  reasonForRequirement: {
    code: 'SCN_FMS_REASON_FOR_REQUIREMENT',
    places: placesUnder('reason_for_requirement'),
  },
}

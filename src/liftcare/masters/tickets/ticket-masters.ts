/*
 * Defines the masters behind service tickets: their categories, pauses, visits, escalation limits
 * and services. Simple lists of names go through nameMaster or quickAddNameMaster, while masters
 * with several fields use liftMaster with their own forms, whose `check` builds the address that
 * looks for duplicates and whose `record` shapes what is sent. The definitions are evaluated from
 * top to bottom when the module loads, so shared fields such as ticketCategories and designations
 * must be declared above the masters that use them.
 */
import { isNumber, alphaNuemericSpace } from '@/kit/fields/key-filters'
import { notListed } from '@/kit/lists/not-listed'
import { path } from '@/kit/requests/path'
import { column, form, pick, text, time } from '@/frame/masters/definition'
import { quickAddForm } from '@/frame/masters/quick-add'
import { liftMaster } from '@/frame/masters/groups/lift-master'
import { quickAddNameMaster, nameMaster } from '@/frame/masters/groups/name-master'
import { ticketScreens } from '../screens'

// The masters that classify service tickets and visits, and set their time limits.

const ticketCategory = quickAddNameMaster({
  title: 'Ticket Category',
  table: 'ticket_category_mstr',
  ...ticketScreens.ticketCategory,
  field: 'tcatg',
  label: 'Ticket Category',
  required: 'Name is required',
  check: 'validate_ticket_category/',
  entityField: 'entity_id',
  keepsBlanks: true,
})

/**
 * Shared by the sub category and escalation time forms, so a change here affects both.
 */
const ticketCategories = pick('ticket_category_id', 'Ticket Category', {
  hint: '* required',
  required: 'Ticket Category is required',
  // Inactive categories are not requested. The address names no entity, unlike those of
  // designations and branches below.
  from: () => 'ticket_category_mstr?active=true',
  shows: 'tcatg',
})

const ticketSubCategoryFields = [
  text('tsubcatg', 'Ticket SubCategory', { hint: '* required', required: 'Name is required' }),
  ticketCategories,
]

/**
 * The list shows the category by its name in tcat_name, while the form edits ticket_category_id.
 * The inactive list has its own columns, which use the field names as headings.
 */
const ticketSubCategory = liftMaster({
  title: 'Ticket Sub Category',
  one: 'ticket sub category',
  table: 'ticket_subcategory_mstr',
  ...ticketScreens.ticketSubCategory,
  columns: [column('Ticket Category', 'tcat_name'), column('Ticket SubCategory', 'tsubcatg')],
  inactiveColumns: [column('tcatg', 'tcat_name'), column('tsubcatg', 'tsubcatg')],
  naming: 'tsubcatg',
  add: form({
    heading: 'Add Ticket Sub Category',
    fields: ticketSubCategoryFields,
    // A new record takes the current entity; the edit form below sends no entity of its own.
    record: (values, { entity }) => ({ active: true, ...values, entity }),
  }),
  edit: form({
    heading: 'Edit Ticket Sub Category',
    fields: ticketSubCategoryFields,
    record: (values) => ({ active: true, ...values }),
  }),
})

/**
 * `keys: undefined` is not the same as leaving `keys` out: when options are spread, a property
 * that is present replaces an earlier value even if it is undefined.
 */
const pauseCategory = quickAddNameMaster({
  title: 'Pause Category',
  table: 'pause_category',
  activityFallback: true,
  ...ticketScreens.pauseCategory,
  field: 'name',
  label: 'Name',
  required: 'Name is required',
  entityField: 'entity_id',
  keepsBlanks: true,
  add: { input: { keys: undefined } },
  edit: {
    buttons: ['Update', 'Cancel'],
    // Sends the name as it stands in the form, without trimming it, and states the current entity.
    record: ({ name }, { entity }) => ({ active: true, name, entity_id: entity }),
  },
})

/**
 * One object for the add and edit forms, so that both name the same words. The hint stays visible
 * because the user needs the list while typing.
 */
const visitInput = {
  hint: '* required. Use Monthly, Alternate Month, Quarterly, Half Yearly, Annual or 270 Days',
  persistentHint: true,
}

/** How often a visit is due. */
const scheduleVisit = nameMaster({
  title: 'Schedule Visit',
  table: 'schedule_visit_mstr',
  ...ticketScreens.scheduleVisit,
  field: 'visit',
  label: 'Visit',
  required: 'Name is required',
  check: 'validate_schedule/',
  unused: ['ids'],
  add: { input: visitInput },
  edit: { input: visitInput },
})

/**
 * Needs no options of its own for adding or editing, so both forms follow the defaults of
 * nameMaster.
 */
const visitSchedule = nameMaster({
  title: 'Visit Schedule',
  table: 'visit_schedule_mstr',
  ...ticketScreens.visitSchedule,
  field: 'visitschedule',
  label: 'Visit Schedule',
  required: 'Name is required',
})

/**
 * Used by the escalation times and the escalation percentages. It gives no `shows`, so the label
 * is left to the default of `pick`.
 */
const designations = pick('designation_id', 'Designation', {
  hint: '* required',
  required: 'Designation is required',
  // Limits the choice to active designations of the current entity.
  from: ({ entity }) => path`designation_mstr?active=true&entity_id=${entity}`,
})

/**
 * Category and designation are required; the three times have no such rule and may stay empty as
 * far as these fields are concerned.
 */
const escalationTimeFields = [
  ticketCategories,
  designations,
  time('accept', 'Accept Time'),
  time('sitevisit', 'Site Visit Time'),
  time('close', 'Close Time'),
]

/** Each ticket category has only one set of times, whatever the designation. */
const escalationTime = liftMaster({
  title: 'Escalation Time',
  one: 'escalation time',
  table: 'esclation_time_mstr',
  ...ticketScreens.escalationTime,
  // Replaces the default list in order to ask for the rows of the current entity, both active and
  // inactive.
  list: (active, { entity }) => path`esclation_time_mstr?active=${active}&entity_id=${entity}`,
  instead: () => notListed,
  columns: [
    column('Ticket Category', 'tcatg'),
    column('Designation', 'designation_name'),
    column('Accept Time', 'accept'),
    column('Site Visit Time', 'sitevisit'),
    column('Close Time', 'close'),
  ],
  add: form({
    heading: 'Add Escalation Time',
    fields: escalationTimeFields,
    checksFirst: true,
    // Asks about the ticket category alone. A second record for the same category therefore counts
    // as taken even if its designation differs.
    check: ({ ticket_category_id }) => path`validate_time/?tktcatg=${ticket_category_id}`,
    taken: 'This ticket category is already exists!',
    record: (values, { entity }) => ({ active: true, ...values, entity }),
  }),
  edit: form({
    heading: 'Edit Escalation Time',
    fields: escalationTimeFields,
    checksFirst: true,
    // Uses another address than adding does and includes the id, which tells the server which
    // record is being edited.
    check: ({ ticket_category_id }, { id }) => path`validate_time_id/?tktcatg=${ticket_category_id}&id=${id}`,
    taken: 'This ticket category is already exists!',
    // Unlike the sub category form, this one sends the current entity with an edit, too.
    record: (values, { entity }) => ({ active: true, ...values, entity }),
  }),
})

const escalationPercentageFields = [
  pick('branch_id', 'Branch', {
    hint: '* required',
    required: 'Branch is required',
    // Branches, like designations, are limited to the active ones of the current entity.
    from: ({ entity }) => path`branch_mstr?active=true&entity_id=${entity}`,
  }),
  designations,
  text('frpercent', 'From Percent'),
  text('topercent', 'To Percent'),
]

/**
 * Neither form has a `check` or a `record`, so no address is asked about duplicates and the values
 * are not reshaped here.
 */
const escalationPercentage = liftMaster({
  title: 'Escalation Percentage',
  one: 'escalation percentage',
  table: 'esclation_per',
  ...ticketScreens.escalationPercentage,
  list: (active, { entity }) => path`esclation_per?active=${active}&entity_id=${entity}`,
  instead: () => notListed,
  columns: [
    column('Branch', 'branch_name'),
    column('Designation', 'designation_name'),
    { ...column('From Percent', 'frpercent'), align: 'end' },
    { ...column('To Percent', 'topercent'), align: 'end' },
  ],
  add: form({
    heading: 'Add Esclation Percentage',
    fields: escalationPercentageFields,
    // Does not depend on the values. What has to be filled in is stated by the fields themselves:
    // branch and designation are required, the two percentages are not.
    ready: () => true,
    buttons: ['add', 'Cancel'],
  }),
  edit: form({
    heading: 'Edit Esclation Percentage',
    fields: escalationPercentageFields,
    ready: () => true,
    buttons: ['update', 'Cancel'],
  }),
})

/**
 * Shared by three text fields, so the key filter that admits letters, digits and spaces applies to
 * the average time as well.
 */
const serviceInput = { hint: '* required', required: 'name is required', keys: alphaNuemericSpace }
/**
 * The first field is optional and filtered to numbers; left blank, it is saved as null by
 * serviceRecord.
 */
const serviceFields = [
  text('fkcategory_id', 'fkcategory_id', { keys: isNumber }),
  text('service', 'Service', serviceInput),
  text('service_code', 'Service Code', serviceInput),
  pick('description_id', 'Description', {
    hint: '* required',
    required: 'name is required',
    // Offers active descriptions, the records that the serviceDescription master maintains.
    from: () => 'description_mstr?active=true',
    shows: 'description',
  }),
  text('average_time', 'Average Time', serviceInput),
]

interface ServiceValues {
  fkcategory_id: string
  service: string
  service_code: string
  description_id: unknown
  average_time: string
}

/**
 * Used by both forms so that they send the same trimmed values. service, service_code and
 * average_time call trim directly and must therefore be strings. fkcategory_id goes through String
 * first, so a number works too: 7 becomes '7', and a blank text becomes null.
 */
const serviceRecord = (values: ServiceValues) => ({
  service: values.service.trim(),
  service_code: values.service_code.trim(),
  description_id: values.description_id,
  average_time: values.average_time.trim(),
  fkcategory_id: String(values.fkcategory_id).trim() || null,
})

/** The services of the lift company. New ones are sent to the same address as those of the help desk. */
const liftService = liftMaster({
  title: 'Lift Services',
  one: 'service',
  table: 'service_mstr',
  wrapper: 'service',
  ...ticketScreens.liftService,
  list: (active, { entity }) => path`service_mstr?active=${active}&entity_id=${entity}`,
  instead: () => notListed,
  columns: [
    column('Service', 'service'),
    column('Service Code', 'service_code'),
    column('Description', 'description'),
    column('Average Time', 'average_time'),
  ],
  add: form({
    heading: 'Add Service',
    fields: serviceFields,
    buttons: ['add', 'Cancel'],
    // Looks at the name of the service and no other field; the others depend on their own
    // `required` texts.
    ready: ({ service }) => service !== '',
    checksFirst: true,
    // Only the name is compared, not the code. The edit form asks the same address but adds the id
    // of its record.
    check: ({ service }) => path`validate_service/?service=${service}`,
    taken: 'Name is exists!',
    address: 'service',
    // Adding goes to the address `service` rather than to the table. Besides the common values, it
    // sends the active flag, the entity and four fields that are explicitly null; an edit sends
    // the common values alone.
    record: (values, { entity }) => ({
      active: true,
      ...serviceRecord(values),
      createddt: null,
      deletedt: null,
      editdt: null,
      isdel: null,
      entity_id: entity,
    }),
  }),
  edit: form({
    heading: 'Edit Service',
    fields: serviceFields,
    buttons: ['update', 'Cancel'],
    ready: ({ service }) => service !== '',
    checksFirst: true,
    check: ({ service }, { id }) => path`validate_service/?service=${service}&id=${id}`,
    taken: 'Name is exists!',
    record: serviceRecord,
  }),
})

/**
 * Its active records are what the Description field of a service offers.
 */
const serviceDescription = nameMaster({
  title: 'Service Descriptions',
  table: 'description_mstr',
  listedOnly: true,
  ...ticketScreens.serviceDescription,
  recordTitle: 'Service Description',
  field: 'description',
  label: 'Description',
  required: 'Description is required',
  add: { input: { keys: undefined } },
})

/**
 * The keys match those of ticketScreens, so a master and its screen entry can be found under the
 * same name.
 */
export const ticketMasters = {
  ticketCategory,
  ticketSubCategory,
  pauseCategory,
  scheduleVisit,
  visitSchedule,
  escalationTime,
  escalationPercentage,
  liftService,
  serviceDescription,
}

/**
 * Built from the same definition as the master, so the small form follows any change to the fields
 * or checks of ticketCategory.
 */
export const TicketCategoryAdd = quickAddForm(ticketCategory)

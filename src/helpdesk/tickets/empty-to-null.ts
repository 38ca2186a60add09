/** What an open ticket has not yet, and what a service need not have. */
const OPTIONAL = [
  'ticket_status',
  'assigned_to',
  'assigned_dept',
  'assignedto_list',
  'person_incharge',
  'secondary_users',
  'department_ids',
  'service_dept',
  'file_details',
  'closed_attach',
]

/** The back end tells by null, 0, "" or [] that there is none; here it is null or []. What it does not tell at all stays so. */
export const emptyToNull = <Row extends object>(row: Row): Row => ({
  ...row,
  ...Object.fromEntries(
    OPTIONAL.filter((field) => Reflect.get(row, field) !== undefined).map((field) => [
      field,
      Reflect.get(row, field) || null,
    ]),
  ),
})

/** Fields that an open ticket does not have yet, or that a service does not need. */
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

/** Replaces 0 and "" in optional fields with null. Empty lists and missing fields stay as they are. */
export const emptyToNull = <Row extends object>(row: Row): Row => ({
  ...row,
  ...Object.fromEntries(
    OPTIONAL.filter((field) => Reflect.get(row, field) !== undefined).map((field) => [
      field,
      Reflect.get(row, field) || null,
    ]),
  ),
})

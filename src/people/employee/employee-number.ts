/** The employee number that goes with a record's id: 7 gives "E007". */
export const employeeNumber = (id: number) => `E${String(id).padStart(3, '0')}`

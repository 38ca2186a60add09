import { isBlank } from './ids'

/** Whether a stored switch is on. The server sends 1, true or "true". */
export const isOn = (value: unknown) => value === true || value === 'true' || Number(value) === 1

/** Whether a stored switch is off. A missing one is not: a record is active unless it says otherwise. */
export const isOff = (value: unknown) =>
  value === false || value === 'false' || (!isBlank(value) && Number(value) === 0)

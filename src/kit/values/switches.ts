import { isBlank } from './ids'

/** Whether a stored switch is on. The server sends 1, true or "true". */
export const isOn = (value: unknown) => value === true || value === 'true' || Number(value) === 1

/** Whether a stored switch is off. A missing value does not count as off: records are active by default. */
export const isOff = (value: unknown) =>
  value === false || value === 'false' || (!isBlank(value) && Number(value) === 0)

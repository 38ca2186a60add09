/** Whether a stored switch is on; they come as 1, true or "true". */
export const isOn = (value: unknown) => value === true || value === 'true' || Number(value) === 1

/** Whether the user works with a finger, so that the device shows a keyboard on the screen. */
export const isTouch = () => matchMedia('(pointer: coarse)').matches

/** Lets the page redraw and react to input between two long pieces of work. */
export const breathe = () => new Promise<void>((goOn) => setTimeout(goOn))

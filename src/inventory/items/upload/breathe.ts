/** Between two long pieces of work the page draws what has changed, and takes what is clicked and typed. */
export const breathe = () => new Promise<void>((goOn) => setTimeout(goOn))

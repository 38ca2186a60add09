/** Whether a text names a picture on the web somewhere: a domain, and perhaps a path behind it. */
const ADDRESS = /(https?:\/\/.)?(www\.)?[-a-zA-Z0-9@:%._+~#=]{2,256}\.[a-z]{2,6}\b[-a-zA-Z0-9@:%_+.~#?&/=]*/

export const isPictureAddress = (text: string) => ADDRESS.test(text)

/** Matches text that contains a web address: a domain with an optional path. */
const ADDRESS = /(https?:\/\/.)?(www\.)?[-a-zA-Z0-9@:%._+~#=]{2,256}\.[a-z]{2,6}\b[-a-zA-Z0-9@:%_+.~#?&/=]*/

export const isPictureAddress = (text: string) => ADDRESS.test(text)

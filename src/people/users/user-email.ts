/** Characters allowed between the dots of the part before the "@". */
const GROUP = String.raw`[^<>()[\]\\.,;:\s@"]+`
const HOST = String.raw`([a-z\d-]+\.)+[a-z]{2,}`
const ADDRESS = String.raw`\[\d{1,3}(\.\d{1,3}){3}\]`

const EMAIL = new RegExp(String.raw`^(${GROUP}(\.${GROUP})*|".+")@(${ADDRESS}|${HOST})$`, 'i')

/** Whether an account can have this email. */
export const isUserEmail = (text: string) => EMAIL.test(text)

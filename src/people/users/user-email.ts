/** Characters that hold together one group of the part before the at sign. */
const GROUP = String.raw`[^<>()[\]\\.,;:\s@"]+`
const HOST = String.raw`([a-z\d-]+\.)+[a-z]{2,3}`
const ADDRESS = String.raw`\[\d{1,3}(\.\d{1,3}){3}\]`

const EMAIL = new RegExp(String.raw`^(${GROUP}(\.${GROUP})*|".+")@(${ADDRESS}|${HOST})$`, 'i')

/** Whether an account can have this e-mail. Hosts that end in four letters or more are not taken. */
export const isUserEmail = (text: string) => EMAIL.test(text)

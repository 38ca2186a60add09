/** Some writes answer a refusal as if all were well, with another `status` than 1. */
export async function accepted(write: Promise<{ data: { status?: unknown; message?: string } }>) {
  const { data } = await write
  if (Number(data.status) !== 1) throw new Error(data.message ?? `Refused with status ${data.status}`)
}

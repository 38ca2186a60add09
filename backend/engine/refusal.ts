/** Thrown to reject a call. Becomes the status and message of the response. */
export class Refusal extends Error {
  constructor(
    readonly status: 401 | 403 | 404 | 422,
    message: string,
  ) {
    super(message)
  }
}

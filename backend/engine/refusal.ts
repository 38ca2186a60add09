/** Thrown by whatever refuses a call; becomes the answer's status and message. */
export class Refusal extends Error {
  constructor(
    readonly status: 401 | 403 | 404 | 422,
    message: string,
  ) {
    super(message)
  }
}

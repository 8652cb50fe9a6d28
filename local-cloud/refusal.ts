/** A request that is answered with an error status. */
export class Refusal extends Error {
  /**
   * The fields become readonly members of the error, which body reads later.
   */
  constructor(
    readonly status: number,
    message: string,
    readonly code?: string,
  ) {
    super(message);
  }

  /**
   * The status is given twice, as statusCode and status; an absent code vanishes in JSON.
   */
  get body() {
    const { status, message, code } = this;
    return { error: { statusCode: status, status, name: 'Error', message, code } };
  }
}

export const notFound = (model: string, id: unknown) =>
  new Refusal(404, `There is no ${model} with the id "${id}".`, 'MODEL_NOT_FOUND');

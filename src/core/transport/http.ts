/** One POST by the browser's fetch, with a time limit and an abort; failures are told apart by name. */

/** "silent": nothing was sent, because the site has not been answering. */
type HttpFailure = 'abort' | 'timeout' | 'error' | 'silent';

export interface HttpRequest {
  url: string;
  body: string | URLSearchParams;
  headers: Record<string, string>;
  credentials: boolean;
  timeoutMs: number;
}

export interface HttpAnswer {
  text: string;
  headers: Headers;
}

export class HttpError extends Error {
  constructor(
    readonly failure: HttpFailure,
    readonly status = 0,
    readonly headers = new Headers(),
  ) {
    super(failure);
  }
}

export class PendingRequest {
  readonly answer: Promise<HttpAnswer>;
  private readonly controller = new AbortController();
  /**
   * The name given to a failure that is not an HTTP status. It stays "error" for a broken
   * connection, unless abort() has put another name here first.
   */
  private failure: HttpFailure = 'error';

  constructor(request: HttpRequest) {
    this.answer = this.send(request);
  }

  /**
   * Sets the name before it fires the signal, because the rejected fetch ends in the catch of
   * send, which reads the name there. Once the answer has settled, a call changes nothing for the
   * caller.
   */
  abort(failure: HttpFailure = 'abort'): void {
    this.failure = failure;
    this.controller.abort();
  }

  private async send(request: HttpRequest): Promise<HttpAnswer> {
    const timer = setTimeout(() => this.abort('timeout'), request.timeoutMs);
    try {
      const response = await fetch(request.url, {
        method: 'POST',
        body: request.body,
        headers: request.headers,
        credentials: request.credentials ? 'include' : 'omit',
        cache: 'no-store',
        signal: this.controller.signal,
      });
      // The timer still runs while the body is read, so the limit covers the whole answer and not
      // just its headers.
      const text = await response.text();
      if (!response.ok) throw new HttpError('error', response.status, response.headers);
      return { text, headers: response.headers };
    } catch (error) {
      // An error status keeps its status and headers; other failures carry status 0.
      throw error instanceof HttpError ? error : new HttpError(this.failure);
    } finally {
      clearTimeout(timer);
    }
  }
}

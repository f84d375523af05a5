import { apiBase } from '#session/api';
import { type RequestOptions, request, successOf } from '#session/request';

export interface ServiceOptions {
  method?: string;
  /** Sent as JSON. */
  body?: unknown;
  /** The sign-in to ask with; empty asks as a stranger. */
  token?: string;
  timeoutMs?: number;
}

/** An answer other than a success, in the service's own words where it gave any. */
export class ServiceError extends Error {
  override name = 'ServiceError';

  constructor(
    readonly status: number,
    /** Why; empty when the service gave no reason. */
    readonly detail: string,
  ) {
    super(detail || `HTTP ${status}`);
  }
}

/** Asks the service for the site's accounts and lists. Resolves to the answer's JSON, null when it says nothing; fails
 *  with a `ServiceError`, or with another error when the service did not answer. */
export function ask<Answer = unknown>(
  path: string,
  { method, body, token, timeoutMs }: ServiceOptions = {},
): Promise<Answer> {
  const options: RequestOptions = { method, timeoutMs, headers: {} };
  if (token) options.headers!.Authorization = `Bearer ${token}`;
  if (body !== undefined) {
    options.headers!['Content-Type'] = 'application/json';
    options.body = JSON.stringify(body);
  }
  return request(
    apiBase() + path,
    async (answer) => {
      if (answer.ok) return successOf(answer) as Promise<Answer>;
      const json = await answer.json().catch(() => null);
      throw new ServiceError(answer.status, typeof json?.detail === 'string' ? json.detail : '');
    },
    options,
  );
}

/** The status of a failed request; 0 when no answer came. */
export function statusOf(error: unknown): number {
  return error instanceof ServiceError ? error.status : 0;
}

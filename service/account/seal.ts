import { createHash, createHmac, timingSafeEqual } from 'node:crypto';

/** Puts the service's signature behind a text of fields, so that the text can be trusted when it comes back. */
export function seal(fields: string, secret: string): string {
  return `${fields}.${signatureOf(fields, secret)}`;
}

export function isSealed(text: string, secret: string): boolean {
  const [, fields = '', signature = ''] = /^(.*)\.([^.]*)$/s.exec(text) ?? [];
  const [given, own] = [Buffer.from(signature), Buffer.from(signatureOf(fields, secret))];
  return given.length === own.length && timingSafeEqual(given, own);
}

function signatureOf(fields: string, secret: string): string {
  return createHmac('sha256', secret).update(fields).digest('base64url').slice(0, 22);
}

export function digest(text: string): string {
  return createHash('sha256').update(text).digest('hex');
}

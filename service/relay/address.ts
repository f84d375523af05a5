import type { IncomingMessage } from 'node:http';

/** Where a request comes from. This machine has several addresses for itself, which must count as one. */
export function addressOf({ socket }: IncomingMessage): string {
  const address = (socket.remoteAddress ?? '').replace(/^::ffff:/, '');
  return address === '::1' || address.startsWith('127.') ? 'here' : address;
}

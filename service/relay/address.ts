import type { IncomingMessage } from 'node:http';

/** Where a request comes from. A device that asks itself does so by several names. */
export function addressOf({ socket }: IncomingMessage): string {
  const address = (socket.remoteAddress ?? '').replace(/^::ffff:/, '');
  return address === '::1' || address.startsWith('127.') ? 'here' : address;
}

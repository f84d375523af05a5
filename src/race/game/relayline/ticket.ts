const LONGEST = 80;

let ticket: string | null = null;

/** Keeps the ticket by which the relay knows a signed-in player in live rooms; anything that is none clears it. */
export function setTicket(text: unknown): void {
  ticket = typeof text === 'string' && text !== '' && text.length <= LONGEST ? text : null;
}

export function relayTicket(): string | null {
  return ticket;
}

const LONGEST = 80;

let ticket: string | null = null;

/** Keeps what the relay gave a signed-in player to be let in with; anything else forgets it. */
export function setTicket(text: unknown): void {
  ticket = typeof text === 'string' && text !== '' && text.length <= LONGEST ? text : null;
}

export function relayTicket(): string | null {
  return ticket;
}

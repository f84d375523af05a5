import type { Game } from '../game';
import { colourIndex } from '../relayline/colours';
import { Live } from '../relayline/live';
import { forgetProbe, type Openness, probe } from '../relayline/probe';
import { relayUrl } from '../relayline/url';

/** The page's one line to the relay, made when it is needed and kept from room to room. */
export class Quay {
  live: Live | null = null;
  private knownAs = '';
  private reaching: Promise<Openness> | null = null;

  constructor(
    private readonly game: Game,
    private readonly listen: (live: Live) => void,
  ) {}

  /** Anything but "open" says why there is no line. Never fails. */
  reach(): Promise<Openness> {
    this.reaching ??= this.open().finally(() => {
      this.reaching = null;
    });
    return this.reaching;
  }

  private async open(): Promise<Openness> {
    await this.game.account?.ready;
    const { sail, accent } = this.game.prefs;
    const player = { sail, col: colourIndex(accent) };
    const name = Object.values(player).join();
    if (this.live?.isOpen && this.knownAs === name) return 'open';
    const openness = await howOpen(this.game);
    if (openness === 'full' || openness === 'anonfull') forgetProbe();
    if (openness !== 'open') return openness;
    this.live?.close();
    const live = new Live(relayUrl(), player);
    live.on('close', () => {
      if (this.live === live) this.live = null;
    });
    this.listen(live);
    this.live = live;
    this.knownAs = name;
    return live.open().then(
      () => 'open',
      ({ message }: Error) => {
        forgetProbe();
        return message === 'full' || message === 'anonfull' ? message : 'offline';
      },
    );
  }
}

/** Whether this player would get in; one with an account may where no guest does. */
export async function howOpen({ account }: Game): Promise<Openness> {
  await account?.ready;
  const openness = await probe();
  return openness === 'anonfull' && account?.signed ? 'open' : openness;
}

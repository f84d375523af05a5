/** The sessions on offer. All show the one sample recording: last summer's, and again on the water right now. */
export interface CatalogEntry {
  id: string;
  name: string;
  join_code: string;
  club: string;
  /** Open to everybody; else to the club's members. */
  public: boolean;
  /** Epoch ms, or 'live' for a recording that is being sailed while you look. */
  start: number | 'live';
}

const club = 'BRISVANE';

export const catalog: CatalogEntry[] = [
  {
    id: 'trakai-live',
    name: 'Evening race, on the water now',
    join_code: 'GALVE1',
    club,
    public: true,
    start: 'live',
  },
  {
    id: 'trakai-race',
    name: 'Lake Galvė evening race',
    join_code: 'GALVE2',
    club,
    public: true,
    start: Date.UTC(2026, 6, 11, 15, 20),
  },
  {
    id: 'trakai-members',
    name: 'Club training',
    join_code: 'GALVE3',
    club,
    public: false,
    start: Date.UTC(2026, 5, 24, 14, 50),
  },
];

export interface ShareLink {
  session_id: string;
  reveal_names: boolean;
  revoked: boolean;
}

/** Sample links to the members' session: one with made-up names, one with real ones, one taken back. */
export const shareLinks: Record<string, ShareLink> = {
  __proto__: null as never,
  'share-sample-masked': { session_id: 'trakai-members', reveal_names: false, revoked: false },
  'share-sample-named': { session_id: 'trakai-members', reveal_names: true, revoked: false },
  'share-sample-revoked': { session_id: 'trakai-members', reveal_names: false, revoked: true },
};

/** What the app holds for a session that its phone sailed in: read-only, that session alone. */
export const replayTokens: Record<string, string> = {
  __proto__: null as never,
  'replay-sample': 'trakai-members',
};

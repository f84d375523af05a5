/** The sessions on offer. All show the one sample recording or some of its boats, as sailed on some day or as being
 *  sailed right now. */
export interface CatalogEntry {
  id: string;
  name: string | null;
  join_code: string;
  club: string;
  /** Open to everybody; else to the club's members. */
  public: boolean;
  /** Epoch ms, or 'live' for a recording that is being sailed while you look. */
  start: number | 'live';
  /** The e-mail of who started it. */
  owner: string;
  /** For a session that a phone started, not a coach: its only boats, each sailing beside one of the sample. */
  phones?: Phone[];
  /** Sailed for practice: the marks lie there, but nobody is ranked. */
  training?: boolean;
  /** Who may watch the recording's clips there; without it, the session has none. */
  clips?: 'everybody' | 'members';
}

export interface Phone {
  id: string;
  name: string;
  /** The recorded boat that it keeps to. */
  beside: string;
}

const club = 'BRISVANE';
const coach = 'coach@ventrello.example';
const sailor = 'sailor@ventrello.example';
const raceEvening = Date.UTC(2026, 6, 11, 15, 20);

export const catalog: CatalogEntry[] = [
  {
    id: 'trakai-live',
    name: 'Evening race, on the water now',
    join_code: 'GALVE1',
    club,
    public: true,
    start: 'live',
    owner: coach,
  },
  {
    id: 'trakai-latecomers',
    name: 'Latecomers',
    join_code: 'GALVE5',
    club,
    public: false,
    start: 'live',
    owner: sailor,
    phones: [
      { id: 'ltu-127', name: 'Swift', beside: 'ltu-640' },
      { id: 'ltu-131', name: 'Curlew', beside: 'ltu-812' },
    ],
  },
  {
    id: 'trakai-race',
    name: 'Lake Galvė evening race',
    join_code: 'GALVE2',
    club,
    public: true,
    start: raceEvening,
    owner: coach,
    clips: 'everybody',
  },
  {
    id: 'trakai-family',
    name: 'Family boats',
    join_code: 'GALVE6',
    club,
    public: false,
    start: raceEvening,
    owner: sailor,
    phones: [{ id: 'ltu-140', name: 'Lapwing', beside: 'ltu-771' }],
  },
  {
    id: 'trakai-science',
    name: 'Sail with science',
    join_code: 'GALVE7',
    club,
    public: false,
    start: raceEvening,
    owner: sailor,
    phones: [{ id: 'still-heron-4', name: 'Test phone', beside: 'ltu-702' }],
  },
  {
    id: 'trakai-nobody',
    name: null,
    join_code: 'GALVE8',
    club,
    public: false,
    start: Date.UTC(2026, 6, 10, 14),
    owner: coach,
    phones: [],
  },
  {
    id: 'trakai-members',
    name: 'Club training',
    join_code: 'GALVE3',
    club,
    public: false,
    training: true,
    start: Date.UTC(2026, 5, 24, 14, 50),
    owner: coach,
  },
  {
    id: 'trakai-guests',
    name: 'Midsummer cup',
    join_code: 'TOTO11',
    club: 'TOTORIS',
    public: true,
    start: Date.UTC(2026, 5, 20, 9),
    owner: 'admin@ventrello.example',
    clips: 'members',
  },
];

/** Links to the members' session that are there from the start, by their tokens. */
export const sampleShareLinks = [
  { token: 'share-sample-masked', revoked: false },
  { token: 'share-sample-revoked', revoked: true },
].map((link) => ({ ...link, session_id: 'trakai-members', by: coach }));

/** Tokens by which the phone app opens the replay of the session that it recorded in: only that one, and only to read. */
export const replayTokens: Record<string, string> = {
  __proto__: null as never,
  'replay-sample': 'trakai-members',
};

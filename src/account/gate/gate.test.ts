/*
 * Checks the sign-in gate from its parts up to the whole exchange: the digest against Node's own,
 * the counter search against a plain loop, then the wait texts, the stored marks and `authPost`
 * itself. Nothing goes over the network: `serviceOf` hands `authPost` a `fetch` with prepared
 * answers and records each body sent. The marks live in a map in place of `localStorage`, emptied
 * before each test, so no test sees the marks of another.
 */
import { createHash } from 'node:crypto';
import { beforeEach, expect, test, vi } from 'vitest';
import { authPost, keepMark, readMarks, sha256, solve, solveRange, waitText, zeroBits } from './authgate';

const stored = new Map<string, string>();
vi.stubGlobal('localStorage', {
  getItem: (key: string) => stored.get(key) ?? null,
  setItem: (key: string, value: string) => stored.set(key, value),
});
beforeEach(() => stored.clear());

/**
 * 22 characters, as the patterns for challenges and marks both demand.
 */
const SIGNATURE = 'abcdefghijklmnopqrst_-';
/**
 * The third field is the number of zero bits wanted; small numbers keep the search short.
 */
const challengeOf = (bits: number) => `a1.0123456789abcdef.${bits}.1790000000.${SIGNATURE}`;
/**
 * The account is padded to the 20 digits by which `keepMark` tells accounts apart.
 */
const markOf = (account: number, made = 1790000000) =>
  `d1.${String(account).padStart(20, '0')}.${made}.${SIGNATURE}`;
/**
 * `latin1` gives one byte per character, as `sha256` does; UTF-8 would make two of each 'é'.
 */
const digest = (text: string) => createHash('sha256').update(text, 'latin1').digest();

test('the digest is the standard one at every length around the blocks', () => {
  // 55 bytes are the most that fit one block with the 9 closing bytes; 56 need a second. Up to
  // 130, this edge and the block's own end each come round twice.
  for (let length = 0; length <= 130; length++) {
    const text = 'é'.repeat(length);
    expect(Buffer.from(sha256(text)).toString('hex')).toBe(digest(text).toString('hex'));
  }
  // Of each UTF-16 unit the low byte counts: 'Ł' is 0x0141 and gives 0x41, and the emoji's pair
  // 0xD83D 0xDE00 gives 0x3D and 0x00.
  expect(sha256('Ł😀')).toEqual(sha256('\x41\x3d\x00'));
});

test.each([
  [[0x00, 0x0f], 12],
  [[0x80], 0],
  [Array(32).fill(0), 256],
])('%j begins with %i zero bits', (bytes, bits) => {
  // 00 0f has 8 zero bits in the first byte and 4 in the second, together 12.
  expect(zeroBits(Uint8Array.from(bytes))).toBe(bits);
});

test('the search finds the first counter, wherever the blocks end', () => {
  // The digits lie before, across and behind the end of a block, and the last of them need one more.
  for (const length of [0, 30, 46, 47, 48, 54, 55, 56, 57, 60, 100]) {
    // With the colon, `length` + 8 bytes stand before the counter: at 47 they are 55, so a single
    // digit already pushes the ending into a second block.
    const challenge = `a1.${'x'.repeat(length)}.7.1`;
    let first = 0;
    // Seven zero bits mean a first byte of 0 or 1.
    while (digest(`${challenge}:${first}`)[0]! > 1) first++;
    expect(solveRange(challenge)).toBe(first);
    // The third argument is a number of counters, not an end: `first` tries from 0 stop just
    // before the hit.
    expect(solveRange(challenge, 0, first)).toBeNull();
    expect(solveRange(challenge, first, 1)).toBe(first);
  }
});

test('only a challenge of the known form is solved', async () => {
  const challenge = challengeOf(10);
  expect(await solve(challenge)).toBe(`${challenge}.${solveRange(challenge)}`);
  // Wrong are, in turn: nothing at all, another version, a signature of 23 characters and a bit
  // count of three digits.
  for (const other of ['', challenge.replace('a1', 'a2'), `${challenge}x`, challenge.replace('10', '100')]) {
    expect(await solve(other)).toBeNull();
  }
});

// Part minutes round up, so 61 s become 2 min. Zero counts as no number and gives a minute, and
// 'constructor' must not find a property that every object inherits.
test.each<[number | undefined, string | undefined, string]>([
  [59, 'en', 'Too many tries — wait 59 s'],
  [60, 'en', 'Too many tries — wait 1 min'],
  [61, 'pt-BR', 'Too many tries — wait 2 min'],
  [0.2, undefined, 'Too many tries — wait 1 s'],
  [0, 'constructor', 'Too many tries — wait 1 min'],
  [undefined, 'sv-SE', 'För många försök — vänta 1 min'],
  [5, 'LT', 'Per daug bandymų — palaukite 5 s'],
])('a wait of %s s in %s', (seconds, lang, text) => {
  expect(waitText(seconds, lang)).toBe(text);
});

test('the device keeps one mark for each of the last five accounts', () => {
  for (let account = 1; account <= 6; account++) keepMark(markOf(account));
  // Six accounts leave 6, 5, 4, 3, 2; the newer mark of account 3 then replaces its old one and
  // moves to the front.
  keepMark(markOf(3, 1800000000));
  keepMark('d1.something-else');
  keepMark(null);
  expect(readMarks()).toEqual([markOf(3, 1800000000), markOf(6), markOf(5), markOf(4), markOf(2)]);
});

// Unfit entries are dropped before the list is cut to five, so 7 and the 81 characters take no
// place from 'f'.
test.each([
  ['[1,"x".', []],
  ['{"0":"a"}', []],
  [JSON.stringify([7, 'a', 'b'.repeat(81), 'c', 'd', 'e', 'f', 'g']), ['a', 'c', 'd', 'e', 'f']],
])('stored marks %s', (text, marks) => {
  stored.set('brisvane.authdev', text);
  expect(readMarks()).toEqual(marks);
});

/** A service that gives these answers, one after another; with what it was sent. */
function serviceOf(...answers: [status: number, body?: unknown, headers?: Record<string, string>][]) {
  const sent: Record<string, unknown>[] = [];
  const read = async (_: unknown, init?: RequestInit) => {
    // Recorded before the answer is picked, so the number of requests so far chooses the answer.
    sent.push(JSON.parse(String(init?.body)));
    const [status, body, headers] = answers[sent.length - 1]!;
    // A string goes out as it is, which allows bodies that are not JSON.
    return new Response(typeof body === 'string' ? body : JSON.stringify(body), { status, headers });
  };
  return { sent, fetch: read as typeof fetch };
}

const asksFor = (challenge: unknown) => ({ code: 'challenge_required', challenge });

// Waits round up to whole seconds. For a lock the body's `retry_after` counts first, then the
// header, then the sentence: a date in the header is no number, so 33 comes from the sentence.
test.each<[string, Parameters<typeof serviceOf>[0], { wait: number; text: string }]>([
  ['a refusal', [401, {}], { wait: 0, text: '' }],
  ['a refusal with a wait', [401, { retry_after: 2.5 }], { wait: 3, text: '' }],
  ['no JSON', [502, '<html>'], { wait: 0, text: '' }],
  ['a 428 of another kind', [428, asksFor(7)], { wait: 0, text: '' }],
  ['a lock', [429, { retry_after: 0.4 }], { wait: 1, text: waitText(1) }],
  ['a lock by header', [429, {}, { 'Retry-After': '90' }], { wait: 90, text: waitText(90) }],
  [
    'a lock by its sentence',
    [429, { detail: 'Too many: locked for 33s.' }, { 'Retry-After': 'Fri, 25 Dec 2026 00:00:00 GMT' }],
    { wait: 33, text: waitText(33) },
  ],
  ['a lock without end', [429, '-'], { wait: 60, text: waitText(60) }],
])('%s is passed on', async (_, answer, expected) => {
  const { fetch, sent } = serviceOf(answer);
  const result = await authPost('', '/v1/auth/login', { email: 'a' }, { fetch, lang: 'en' });
  expect(result).toMatchObject({ ok: false, status: answer[0], ...expected });
  // Sent once, and without `device_marks`, as none are stored.
  expect(sent).toEqual([{ email: 'a' }]);
});

test('a challenge is solved and the sign-in sent again, with the marks of this device', async () => {
  keepMark(markOf(1));
  const [first, second] = [challengeOf(3), challengeOf(5)];
  const { fetch, sent } = serviceOf(
    [428, asksFor(first)],
    [428, asksFor(second)],
    [200, { token: 't', device_mark: markOf(2) }],
  );
  const onStatus = vi.fn();
  const result = await authPost('', '/v1/auth/login', { email: 'a', pow: 'mine' }, { fetch, onStatus });
  expect(result).toMatchObject({ ok: true, status: 200, json: { token: 't' }, wait: 0, text: '' });
  const mine = { email: 'a', device_marks: [markOf(1)] };
  // Each proof takes the place of the `pow` before it, the caller's own included. The marks are
  // read once at the start, so the new one is not sent.
  expect(sent).toEqual([
    { ...mine, pow: 'mine' },
    { ...mine, pow: await solve(first) },
    { ...mine, pow: await solve(second) },
  ]);
  expect(onStatus.mock.calls).toEqual([['checking'], ['checking']]);
  expect(readMarks()).toEqual([markOf(2), markOf(1)]);
});

// Proofs follow only the first two challenges, so the third ends the try; where no proof is found,
// nothing is sent again.
test.each([
  ['three challenges', challengeOf(1), 3],
  ['a challenge nobody can solve', 'b2.x', 1],
])('%s end the try', async (_, challenge, posts) => {
  keepMark(markOf(1));
  // One answer more than the limit, so that a fourth request would be counted rather than fail.
  const { fetch, sent } = serviceOf(...Array(4).fill([428, asksFor(challenge)]));
  const result = await authPost('', '/v1/auth/claim', { code: 'c' }, { fetch, lang: 'it' });
  expect(result).toMatchObject({ ok: false, status: 428, wait: 0 });
  expect(result.text).toContain('non è riuscito');
  expect(sent).toHaveLength(posts);
  // A mark is stored, yet only a path ending in `/login` sends it.
  expect(sent[0]).toEqual({ code: 'c' });
});
